#include "platform/foundation/common_service_factory.h"

#include "base/text.h"

namespace Kindrel {

namespace {
std::vector<ServiceSlots*>& Registries() {
    static auto& registries = *new std::vector<ServiceSlots*>;
    return registries;
}
}

ServiceSlots::ServiceSlots() { Registries().push_back(this); }

ServiceSlot& ServiceSlots::New(const std::type_info& type) { return *new ServiceSlot(*this, type); }

void ServiceSlots::Clear(bool foundOnes) {
    std::lock_guard hold(lock);
    for (size_t i = 0; i < all.size(); ++i) {  // a service that goes may look up others
        if (all[i]->_wasRegistered || foundOnes) all[i]->Set({}, nullptr, false);
    }
}

void ServiceSlots::ResetAll() {
    for (auto* registry : Registries()) {
        registry->Clear(true);
        for (auto* slot : registry->all) slot->_wasRegistered = false;
    }
}

ServiceSlot::ServiceSlot(ServiceSlots& registry, const std::type_info& type) : _registry(registry), _type(type) {
    std::lock_guard hold(registry.lock);
    registry.all.push_back(this);
}

Holder ServiceSlot::Get(Maker otherwise) {
    if (auto service = Find()) return service;
    std::lock_guard hold(_registry.lock);
    if (auto service = Find()) return service;
    if (_making) throw InvalidOperation("To make the service " + TypeName(_type) + " it is looked up itself");
    auto factory = _factory;
    if (!factory && !otherwise) throw InvalidOperation("Trying to get non-registered service " + TypeName(_type));
    struct Making {
        bool& flag;
        ~Making() { flag = false; }
    } guard{_making = true};
    Holder made = factory ? (*factory)() : otherwise();
    if (!_isTransient) _service.Exchange(made);
    return made;
}

Holder ServiceSlot::GetFor(Holder& user, Maker otherwise) {
    if (auto service = Find()) return service;
    if (user) return user;
    auto made = Get(otherwise);
    if (!Find()) user = made;
    return made;
}

bool ServiceSlot::IsRegistered() const {
    std::lock_guard hold(_registry.lock);
    return _factory || Find();
}

void ServiceSlot::Set(Holder service, Function<Holder()> factory, bool isTransient) {
    Holder old;  // goes once the lock is free
    std::lock_guard hold(_registry.lock);
    _factory = factory ? Make<Function<Holder()>>(std::move(factory)) : nullptr;
    _isTransient = isTransient;
    _wasRegistered = true;
    old = _service.Exchange(std::move(service));
}

void ServiceSlot::SetService(Holder service) {
    if (!service) throw NullReference("An empty service was registered: " + TypeName(_type));
    Set(std::move(service), nullptr, false);
}

void ServiceSlot::SetMaker(Maker make, bool isTransient) { Set({}, make, isTransient); }

}
