#include "platform/foundation/common_service_factory.h"

#include "platform/foundation/log.h"

namespace Kindrel {

namespace {
std::vector<ServiceSlots*>& Registries() {
    static auto& registries = *new std::vector<ServiceSlots*>;
    return registries;
}
}

ServiceSlots::ServiceSlots(const char* name) : name(name) {
    Registries().push_back(this);
}

ServiceSlot& ServiceSlots::New(const std::type_info& type, ServiceSlot::Identifier identify) {
    return *new ServiceSlot(*this, type, identify);
}

void ServiceSlots::Clear(bool foundOnes) {
    std::lock_guard hold(lock);
    // The destructor of a service may look up others. This can add slots, so the loop uses an index.
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i]->_wasRegistered || foundOnes) {
            all[i]->Set(/*service=*/{}, /*factory=*/nullptr, /*isTransient=*/false);
        }
    }
}

void ServiceSlots::ResetAll() {
    for (auto* registry : Registries()) {
        registry->Clear(/*clearsLookedUp=*/true);
        registry->throwForUnregistered = false;
        registry->logDuplicates = false;
        registry->_firsts.clear();
        for (auto* slot : registry->all) slot->_wasRegistered = false;
    }
}

void ServiceSlots::CheckForDuplicate(const ServiceSlot& slot, const Holder& service) {
    if (!logDuplicates || !service) return;
    const auto [type, object] = slot._identify(service.Object());
    auto& first = _firsts.try_emplace(type, First{object}).first->second;
    if (first.object == object) return;
    if (std::exchange(first.isTold, true)) return;
    Log::Warn(Concat("Two or more instances of ", TypeName(type), " were registered with ", name, "."),
        {{"service", TypeName(slot._type)}});
}

ServiceSlot::ServiceSlot(ServiceSlots& registry, const std::type_info& type, Identifier identify)
    : _registry(registry), _type(type), _identify(identify) {
    std::lock_guard hold(registry.lock);
    registry.all.push_back(this);
}

Holder ServiceSlot::Get(Maker otherwise) {
    if (auto service = Find()) return service;
    std::lock_guard hold(_registry.lock);
    // Another thread may have made the service while this one was waiting for the lock.
    if (auto service = Find()) return service;
    if (_making) throw InvalidOperation("To make the service " + TypeName(_type) + " it is looked up itself");
    auto factory = _factory;
    if (!factory && (!otherwise || _registry.throwForUnregistered)) {
        throw InvalidOperation("Trying to get non-registered service " + TypeName(_type));
    }
    struct Making {
        bool& flag;
        ~Making() { flag = false; }
    } guard{_making};
    _making = true;
    Holder made = factory ? (*factory)() : otherwise();
    if (!_isTransient) {
        _service.Exchange(made);
        _registry.CheckForDuplicate(*this, made);
    }
    return made;
}

Holder ServiceSlot::GetFor(Holder& user, Maker otherwise) {
    if (auto service = Find()) return service;
    if (user) return user;
    auto made = Get(otherwise);
    // The slot doesn't keep a transient service, so `userHolder` does.
    if (!Find()) user = made;
    return made;
}

bool ServiceSlot::IsRegistered() const {
    std::lock_guard hold(_registry.lock);
    return _factory || Find();
}

void ServiceSlot::Set(Holder service, Function<Holder()> factory, bool isTransient) {
    // Declared before the lock, so that the old service is destroyed without it.
    Holder old;
    std::lock_guard hold(_registry.lock);
    _registry.CheckForDuplicate(*this, service);
    _factory = factory ? Make<Function<Holder()>>(std::move(factory)) : nullptr;
    _isTransient = isTransient;
    _wasRegistered = true;
    old = _service.Exchange(std::move(service));
}

void ServiceSlot::SetService(Holder service) {
    if (!service) throw NullReference("An empty service was registered: " + TypeName(_type));
    Set(std::move(service), /*factory=*/nullptr, /*isTransient=*/false);
}

void ServiceSlot::SetMaker(Maker make, bool isTransient) {
    Set(/*service=*/{}, make, isTransient);
}

}
