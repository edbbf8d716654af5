// The registry in which services find each other by their types.
//
//   CommonServiceFactory::Register<IToastService>(Make<LexaroToastService>());  // an existing object
//   CommonServiceFactory::Register<ITexts, Texts>();              // made when it is first looked up
//   CommonServiceFactory::Register<ISimulator, Simulator>(true);  // transient: made for each look-up
//
//   class Shop {
//       Service<IToastService> _toasts;  // looked up whenever it is used; the registry owns the service
//   };
//
// A registration replaces the previous one and drops its object. Looking up an interface that isn't
// registered throws. A concrete class needn't be registered: it is made when it is first looked up, and kept.
// Any thread may look up services.
#pragma once
#include "base/object.h"
#include "base/function.h"

namespace Kindrel {
using namespace Base;

struct ServiceSlots;

// The registry's entry for one service type. It isn't a template, because nearly every file uses services and
// should compile quickly.
class ServiceSlot {
public:
    using Maker = Holder (*)();  // the Holder's Object() points to the service type
    struct Identity {
        const std::type_info& type;  // the class of the object itself
        const void* object;
    };
    using Identifier = Identity (*)(const void* service);

    ServiceSlot(ServiceSlots& registry, const std::type_info& type, Identifier identify);

    Holder Find() const { return _service.Get(); }  // empty if the service hasn't been made yet
    // Returns the service, and makes it if necessary. `defaultMaker` is for types that aren't registered;
    // it is null if the type can't be made without a registration.
    Holder Get(Maker defaultMaker);
    // The same for a Service<T>. `userHolder` is its own Holder, which keeps a transient service.
    Holder GetFor(Holder& userHolder, Maker otherwise);
    bool IsRegistered() const;
    void Set(Holder service, Function<Holder()> factory, bool isTransient);
    void SetService(Holder service);
    void SetMaker(Maker make, bool isTransient);

private:
    friend ServiceSlots;

    ServiceSlots& _registry;
    const std::type_info& _type;
    const Identifier _identify;
    SharedHolder _service;
    Ref<Function<Holder()>> _factory;
    bool _isTransient = false;
    bool _wasRegistered = false;  // false if the service has only been looked up
    bool _isBeingMade = false;
};

// All slots of one registry. The lock is recursive because it is held while a service is made, and most
// services look up others then.
struct ServiceSlots {
    const char* const name;
    std::recursive_mutex lock;

    // These help to find mistakes. They are off by default.
    std::atomic<bool> logDuplicates = false;  // warns if two services are objects of the same class
    std::atomic<bool> throwForUnregistered = false;  // requires concrete classes to be registered, too

    explicit ServiceSlots(const char* name);
    // Doesn't wait for `lock`, because the thread that holds it may be waiting for the new slot. The slot is
    // never destroyed, because services are looked up until the very end of the program.
    ServiceSlot& AddSlot(const std::type_info& type, ServiceSlot::Identifier identify);
    // Drops all services that were registered. With `clearsLookedUp`, also those that were only looked up.
    void Clear(bool clearsLookedUp);

    // Returns all registries to the state in which the program starts. For tests.
    static void ResetAll();

private:
    friend ServiceSlot;
    void CheckForDuplicate(const ServiceSlot& slot, const Holder& service);
    ServiceSlot* SlotAt(size_t index);  // null behind the last slot

    // The first service of a class, and whether a second one has been reported.
    struct FirstInstance {
        const void* object;
        bool isReported = false;
    };
    std::map<std::type_index, FirstInstance> _firstInstances;

    std::mutex _slotsLock;  // protects _slots, and is only held for a moment
    std::vector<ServiceSlot*> _slots;
};

// A registry. Each Policy has its own one, and defines:
//   Name: the registry's name in log messages
//   KeepsTransient: whether transient services are made once and kept, like all others
//   ClearsFound: whether ShutDownAll also drops services that were looked up without being registered
template <class Policy>
class ServiceFactory {
public:
    template <class M>
    static Ref<M> GetService() {
        return Ref<M>(SlotOf<M>().Get(OwnMaker<M>()));
    }
    template <class M>
    static Ref<M> GetServiceFor(Holder& user) {
        return Ref<M>(SlotOf<M>().GetFor(user, OwnMaker<M>()));
    }
    // Returns null if the service hasn't been made yet.
    template <class M>
    static Ref<M> GetServiceIfExists() {
        return Ref<M>(SlotOf<M>().Find());
    }
    template <class M>
    static bool ServiceExists() {
        return bool(SlotOf<M>().Find());
    }
    template <class M>
    static bool ServiceRegistered() {
        return SlotOf<M>().IsRegistered();
    }

    template <class M>
    static void Register(std::type_identity_t<Ref<M>> service) {
        SlotOf<M>().SetService(std::move(service).Held());
    }
    template <class M, std::derived_from<M> T>
    static void Register(bool isTransient = false) {
        SlotOf<M>().SetMaker(&New<M, T>, isTransient && !Policy::KeepsTransient);
    }
    template <class M>
    static void Register(std::type_identity_t<Function<Ref<M>()>> factory, bool isTransient = false) {
        SlotOf<M>().Set(
            {}, [factory = std::move(factory)] { return factory().Held(); },
            isTransient && !Policy::KeepsTransient);
    }
    template <class M>
    static void Unregister() {
        SlotOf<M>().Set(/*service=*/{}, /*factory=*/nullptr, /*isTransient=*/false);
    }

    static void ShutDownAll() { Slots().Clear(Policy::ClearsFound); }

    static void LogDuplicates(bool on) { Slots().logDuplicates = on; }
    static void ThrowIfGettingNonRegisteredService(bool on) { Slots().throwForUnregistered = on; }

private:
    template <class M, class T>
    static Holder New() {
        return Ref<M>(Make<T>()).Held();
    }
    template <class M>
    static constexpr ServiceSlot::Maker OwnMaker() {
        if constexpr (std::is_default_constructible_v<M>) {
            return &New<M, M>;
        } else {
            return nullptr;
        }
    }

    static ServiceSlots& Slots() {
        static ServiceSlots& slots = *new ServiceSlots(Policy::Name);
        return slots;
    }
    template <class M>
    static ServiceSlot::Identity Identify(const void* service) {
        auto& object = *static_cast<const M*>(service);
        if constexpr (std::is_polymorphic_v<M>) {
            return {typeid(object), dynamic_cast<const void*>(&object)};
        } else {
            return {typeid(M), service};
        }
    }
    template <class M>
    static ServiceSlot& SlotOf() {
        static ServiceSlot& slot = Slots().AddSlot(typeid(M), &Identify<M>);
        return slot;
    }
};

struct ClientServices {
    static constexpr const char* Name = "CommonServiceFactory";
    static constexpr bool KeepsTransient = false;
    static constexpr bool ClearsFound = false;
};
using CommonServiceFactory = ServiceFactory<ClientServices>;

// A member through which an object uses a service. It looks up the service on each use, so it always reaches
// the one that is registered now. It doesn't own the service, so two services may use each other. Only a
// transient service is kept in the member.
template <class T, class Factory = CommonServiceFactory>
class Service {
public:
    Ref<T> Get() const { return Factory::template GetServiceFor<T>(_transientService); }
    Ref<T> operator->() const { return Get(); }

private:
    mutable Holder _transientService;
};

}
