/*
 * Holds the part of the service registry that doesn't depend on the service's type. A look-up
 * first reads the slot without the registry's lock. If the slot is empty, Get takes the lock,
 * looks again, and calls the registered factory or the caller's default maker. Registering and
 * clearing both go through Set, which takes the same lock and replaces service and factory
 * together.
 */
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

ServiceSlot& ServiceSlots::AddSlot(const std::type_info& type, ServiceSlot::Identifier identify) {
    auto* slot = new ServiceSlot(*this, type, identify);
    std::lock_guard hold(_slotsLock);
    _slots.push_back(slot);
    return *slot;
}

ServiceSlot* ServiceSlots::SlotAt(size_t index) {
    std::lock_guard hold(_slotsLock);
    return index < _slots.size() ? _slots[index] : nullptr;
}

void ServiceSlots::Clear(bool clearsLookedUp) {
    std::lock_guard hold(lock);
    // The destructor of a service may look up others. This can add slots, so the loop uses an index.
    for (size_t i = 0; ServiceSlot* slot = SlotAt(i); ++i) {
        if (slot->_wasRegistered || clearsLookedUp) {
            slot->Set(/*service=*/{}, /*factory=*/nullptr, /*isTransient=*/false);
        }
    }
}

void ServiceSlots::ResetAll() {
    for (auto* registry : Registries()) {
        registry->Clear(/*clearsLookedUp=*/true);
        registry->throwForUnregistered = false;
        registry->logDuplicates = false;
        registry->_firstInstances.clear();
        // Clear used Set, which marks the slot as registered. Without this line, a later
        // Clear(false) would also drop services that were only looked up.
        for (size_t i = 0; ServiceSlot* slot = registry->SlotAt(i); ++i) slot->_wasRegistered = false;
    }
}

// Compares the objects' own classes and addresses, not the types of their slots. One object
// registered for two interfaces is no duplicate, but two objects of one class are, even in
// different slots. The caller must hold the registry's lock.
void ServiceSlots::CheckForDuplicate(const ServiceSlot& slot, const Holder& service) {
    if (!logDuplicates || !service) return;
    const auto [type, object] = slot._identify(service.Object());
    auto& firstInstance = _firstInstances.try_emplace(type, FirstInstance{object}).first->second;
    if (firstInstance.object == object) return;
    if (std::exchange(firstInstance.isReported, true)) return;
    Log::Warn(Concat("Two or more instances of ", TypeName(type), " were registered with ", name, "."),
        {{"service", TypeName(slot._type)}});
}

ServiceSlot::ServiceSlot(ServiceSlots& registry, const std::type_info& type, Identifier identify)
    : _registry(registry), _type(type), _identify(identify) {}

Holder ServiceSlot::Get(Maker defaultMaker) {
    if (auto service = Find()) return service;
    std::lock_guard hold(_registry.lock);
    // Another thread may have made the service while this one was waiting for the lock.
    if (auto service = Find()) return service;
    // The lock is recursive, so the thread that makes the service can get here again. Without this
    // check it would recurse without end.
    if (_isBeingMade) {
        throw InvalidOperation("To make the service " + TypeName(_type) + " it is looked up itself");
    }
    // This reference keeps the factory alive if it replaces its own registration while it runs.
    auto factory = _factory;
    if (!factory && (!defaultMaker || _registry.throwForUnregistered)) {
        throw InvalidOperation("Trying to get non-registered service " + TypeName(_type));
    }
    // Resets the flag even if the maker throws, so that a later look-up can try again.
    struct Making {
        bool& flag;
        ~Making() { flag = false; }
    } guard{_isBeingMade};
    _isBeingMade = true;
    Holder service = factory ? (*factory)() : defaultMaker();
    if (!_isTransient) {
        _service.Exchange(service);
        _registry.CheckForDuplicate(*this, service);
    }
    return service;
}

Holder ServiceSlot::GetFor(Holder& userHolder, Maker defaultMaker) {
    // A service in the slot comes before the one kept by the user, so a member turns to a newly
    // registered object.
    if (auto service = Find()) return service;
    if (userHolder) return userHolder;
    auto service = Get(defaultMaker);
    // The slot doesn't keep a transient service, so `userHolder` does.
    if (!Find()) userHolder = service;
    return service;
}

bool ServiceSlot::IsRegistered() const {
    std::lock_guard hold(_registry.lock);
    // An object that was registered directly has no factory, so a service in the slot counts too.
    return _factory || Find();
}

void ServiceSlot::Set(Holder service, Function<Holder()> factory, bool isTransient) {
    // Declared before the lock, so that the old service is destroyed without it.
    Holder oldService;
    std::lock_guard hold(_registry.lock);
    _registry.CheckForDuplicate(*this, service);
    _factory = factory ? Make<Function<Holder()>>(std::move(factory)) : nullptr;
    _isTransient = isTransient;
    _wasRegistered = true;
    oldService = _service.Exchange(std::move(service));
}

void ServiceSlot::SetService(Holder service) {
    if (!service) throw NullReference("An empty service was registered: " + TypeName(_type));
    Set(std::move(service), /*factory=*/nullptr, /*isTransient=*/false);
}

void ServiceSlot::SetMaker(Maker make, bool isTransient) {
    Set(/*service=*/{}, make, isTransient);
}

}
