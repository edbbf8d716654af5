#include "sdk/core/corvane_platform.h"

#include "engine/node.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

// Calls a function of all service behaviours. If one throws, this is reported, and the
// others are still called.
template <class... Args>
static void CallAll(void (IServiceBehaviour::*operation)(Args...), Args... args) {
    auto all = ServiceBehaviourRegister::GetAll();
    for (auto& held : *all) {
        IServiceBehaviour& behaviour = *held;
        try {
            (behaviour.*operation)(args...);
        } catch (...) {
            MainThread::Report(TypeName(typeid(behaviour)));
        }
    }
}

CorvanePlatform& CorvanePlatform::Instance() {
    static Weak<CorvanePlatform> instance;
    if (!instance) {
        Node& root = Node::New("CorvanePlatform", /*parent=*/nullptr, /*rect=*/false);
        root.SurviveSceneChanges();
        instance = &root.Add<CorvanePlatform>();
    }
    return *instance;
}

void CorvanePlatform::OnStarted() {
    CallAll(&IServiceBehaviour::Start);
}
void CorvanePlatform::OnTick() {
    CallAll(&IServiceBehaviour::Update);
}
void CorvanePlatform::OnFocus(bool focused) {
    CallAll(&IServiceBehaviour::OnApplicationFocus, focused);
}
void CorvanePlatform::OnPause(bool paused) {
    CallAll(&IServiceBehaviour::OnApplicationPause, paused);
}
void CorvanePlatform::OnQuit() {
    CallAll(&IServiceBehaviour::OnApplicationQuit);
}

}
