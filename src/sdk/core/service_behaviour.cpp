#include "sdk/core/service_behaviour.h"

namespace Corvane {

static std::shared_ptr<const ServiceBehaviourRegister::Behaviours>& Current() {
    static auto current = std::make_shared<const ServiceBehaviourRegister::Behaviours>();
    return current;
}

void ServiceBehaviourRegister::Add(Ref<IServiceBehaviour> behaviour) {
    Behaviours all = *Current();
    auto place = std::ranges::upper_bound(
        all, behaviour->Priority(), {}, [](auto& other) { return other->Priority(); });
    all.insert(place, std::move(behaviour));
    Current() = std::make_shared<const Behaviours>(std::move(all));
}

void ServiceBehaviourRegister::Remove(const Ref<IServiceBehaviour>& behaviour) {
    Behaviours all = *Current();
    std::erase(all, behaviour);
    Current() = std::make_shared<const Behaviours>(std::move(all));
}

void ServiceBehaviourRegister::UnRegisterAll() {
    Current() = std::make_shared<const Behaviours>();
}

std::shared_ptr<const ServiceBehaviourRegister::Behaviours> ServiceBehaviourRegister::GetAll() {
    return Current();
}

}
