// The registry through which services find each other, by type.
//
//   CommonServiceFactory::Register<IToastService>(Make<LexaroToastService>());   // an object that is there already
//   CommonServiceFactory::Register<ITexts, Texts>();                             // made at the first look-up
//   CommonServiceFactory::Register<ISimulator, Simulator>(true);                 // transient: a new one for each look-up
//
//   class Shop {
//       Service<IToastService> _toasts;   // a member: looked up when it is used, owned by the registry
//   };
//
// A registration replaces the one before and drops its object. An interface that nobody registered is an error; a concrete
// class is made at its first look-up and kept. Look-ups may come from any thread.
#pragma once
#include "base/object.h"
#include "base/function.h"

namespace Kindrel {
using namespace Base;

struct ServiceSlots;

// What a registry knows of one service type, without that type: every file uses services, and compiles little of this.
class ServiceSlot {
public:
    using Maker = Holder (*)();  // what it holds is seen as the service type
    struct Identity {
        const std::type_info& type;  // the object's own class
        const void* object;
    };
    using Identifier = Identity (*)(const void* service);

    ServiceSlot(ServiceSlots& registry, const std::type_info& type, Identifier identify);

    Holder Find() const { return _service.Get(); }  // none unless it was made already
    Holder Get(Maker otherwise);  // that is for a type that nobody registered; may be null
    Holder GetFor(Holder& user, Maker otherwise);  // who keeps a transient one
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
    bool _wasRegistered = false;  // at some time by somebody, not by look-ups alone
    bool _making = false;
};

// All slots of one registry. The lock is held while a service is made, which commonly looks up others.
struct ServiceSlots {
    const char* const name;
    std::recursive_mutex lock;
    std::vector<ServiceSlot*> all;

    // For finding mistakes; off unless a developer or a test wants them.
    std::atomic<bool> logDuplicates = false;  // warns of each class of which two objects are services
    std::atomic<bool> throwForUnregistered = false;  // also for a concrete class

    explicit ServiceSlots(const char* name);
    // never destroyed: services are looked up until the program's last moment
    ServiceSlot& New(const std::type_info& type, ServiceSlot::Identifier identify);
    void Clear(bool foundOnes);  // also those that nobody registered

    // Every registry as if the program had just started.
    static void ResetAll();

private:
    friend ServiceSlot;
    void CheckForDuplicate(const ServiceSlot& slot, const Holder& service);

    struct First {
        const void* object;
        bool isTold = false;
    };
    std::map<std::type_index, First> _firsts;
};

// A registry of its own for each Policy, which has a Name:
//   KeepsTransient: transient services are made once and kept like others
//   ClearsFound: ShutDownAll also drops what a look-up made without any registration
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
    // Null unless it was made already. Never makes one.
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
        SlotOf<M>().Set({}, nullptr, false);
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
        static ServiceSlot& slot = Slots().New(typeid(M), &Identify<M>);
        return slot;
    }
};

struct ClientServices {
    static constexpr const char* Name = "CommonServiceFactory";
    static constexpr bool KeepsTransient = false;
    static constexpr bool ClearsFound = false;
};
using CommonServiceFactory = ServiceFactory<ClientServices>;

// A member through which an object uses a service. It looks the service up whenever it is used, so that it always speaks
// to the one registered now, and does not own it, so that services may know each other. A transient one it keeps.
template <class T, class Factory = CommonServiceFactory>
class Service {
public:
    Ref<T> Get() const { return Factory::template GetServiceFor<T>(_own); }
    Ref<T> operator->() const { return Get(); }

private:
    mutable Holder _own;
};

}
