/*
 * Keeps the sorted list of behaviours as an immutable snapshot. Each change copies the list, edits
 * the copy and puts it in place of the old one. So a caller can go through the result of GetAll()
 * while a behaviour adds or removes others.
 */
#include "sdk/core/service_behaviour.h"

namespace Corvane {

static std::shared_ptr<const ServiceBehaviourRegister::Behaviours>& CurrentBehaviours() {
    static auto current = std::make_shared<const ServiceBehaviourRegister::Behaviours>();
    return current;
}

void ServiceBehaviourRegister::Add(Ref<IServiceBehaviour> behaviour) {
    Behaviours all = *CurrentBehaviours();
    // Finds the place behind all entries of equal priority: a new 5 in 1, 5, 9 goes before the 9.
    auto place = std::ranges::upper_bound(
        all, behaviour->Priority(), {}, [](auto& other) { return other->Priority(); });
    all.insert(place, std::move(behaviour));
    CurrentBehaviours() = std::make_shared<const Behaviours>(std::move(all));
}

void ServiceBehaviourRegister::Remove(const Ref<IServiceBehaviour>& behaviour) {
    Behaviours all = *CurrentBehaviours();
    std::erase(all, behaviour);
    CurrentBehaviours() = std::make_shared<const Behaviours>(std::move(all));
}

void ServiceBehaviourRegister::UnRegisterAll() {
    CurrentBehaviours() = std::make_shared<const Behaviours>();
}

std::shared_ptr<const ServiceBehaviourRegister::Behaviours> ServiceBehaviourRegister::GetAll() {
    return CurrentBehaviours();
}

}
