// Services of the SDK that take part in the program's frames. They are added while the packages start.
// From the first frame on, CorvanePlatform calls them in ascending order of their priorities. Those with
// equal priority are called in the order in which they were added.
#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class IServiceBehaviour {
public:
    virtual ~IServiceBehaviour() = default;
    virtual int Priority() const = 0;
    virtual void Start() {}  // called in the first frame, but not for services that are added later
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
    static std::shared_ptr<const Behaviours> GetAll();  // later changes don't affect this list
};

}
