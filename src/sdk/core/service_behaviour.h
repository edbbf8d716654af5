// Services of the SDK that live with the program's frames. They are added while the packages start; from the first frame
// on, CorvanePlatform calls them in ascending priority, those of equal priority in the order in which they were added.
#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class IServiceBehaviour {
public:
    virtual ~IServiceBehaviour() = default;
    virtual int Priority() const = 0;
    virtual void Start() {}  // on the first frame; never for one added later
    virtual void Update() {}
    virtual void OnApplicationFocus(bool hasFocus) { (void)hasFocus; }
    virtual void OnApplicationPause(bool paused) { (void)paused; }
    virtual void OnApplicationQuit() {}
};

class ServiceBehaviourRegister {
public:
    using Behaviours = std::vector<Ref<IServiceBehaviour>>;

    static void Add(Ref<IServiceBehaviour> behaviour);
    static void Remove(const Ref<IServiceBehaviour>& behaviour);
    static void UnRegisterAll();
    static std::shared_ptr<const Behaviours> GetAll();  // as it is now: later changes make a new list
};

}
