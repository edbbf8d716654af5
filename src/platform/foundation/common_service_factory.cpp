#include "platform/foundation/common_service_factory.h"

#include "base/text.h"
#include "platform/foundation/log.h"

namespace Kindrel {

namespace {
std::vector<ServiceSlots*>& Registries() {
    static auto& registries = *new std::vector<ServiceSlots*>;
    return registries;
}
}

ServiceSlots::ServiceSlots() { Registries().push_back(this); }

void ServiceSlots::Clear(bool foundOnes) {
    std::lock_guard hold(lock);
    for (size_t i = 0; i < all.size(); ++i) {  // a service that goes may look up others
        if (all[i]->registered || foundOnes) all[i]->Clear();
    }
}

void ServiceSlots::ResetAll() {
    for (auto* registry : Registries()) {
        registry->Clear(true);
        for (auto* slot : registry->all) slot->registered = false;
    }
}

void ThrowNotRegistered(const std::type_info& service) {
    throw InvalidOperation("Trying to get non-registered service " + TypeName(service));
}

void ThrowNeedsItself(const std::type_info& service) {
    throw InvalidOperation("To make the service " + TypeName(service) + " it is looked up itself");
}

void WarnAbsent(const std::type_info& service) { Log::Warn(TypeName(service) + " is asked for, but nobody built it yet"); }

}
