// The registry through which services find each other, by type.
//
//   CommonServiceFactory::Register<IToastService>(Make<LexaroToastService>());   // an object that is there already
//   CommonServiceFactory::Register<ITexts, Texts>();                             // made at the first look-up
//   CommonServiceFactory::Register<ISimulator, Simulator>(true);                 // transient: a new one for each look-up
//   CommonServiceFactory::Register<ILeague, Absent<ILeague>>();                  // nobody built it yet
//
//   class Shop {
//       Service<IToastService> _toasts;   // a member: looked up when it is used, owned by the registry
//   };
//
// A registration replaces the one before and drops its object. A concrete class that nobody registered is made at its
// first look-up and kept. Look-ups may come from any thread.
#pragma once
#include "base/object.h"
#include "base/function.h"

namespace Kindrel {
using namespace Base;

struct ServiceSlots;

// What a registry knows of one service type, without that type: every file uses services, and compiles little of this.
class ServiceSlot {
public:
    using Any = std::shared_ptr<void>;  // the address is that of the service type
    using Maker = Any (*)();

    ServiceSlot(ServiceSlots& registry, const std::type_info& type);

    Any Find() const;         // null unless it was made already
    Any Get(Maker otherwise);  // that is for a type that nobody registered; may be null
    bool IsRegistered() const;
    void Set(Any service, Function<Any()> factory, bool isTransient);
    void SetService(Any service);
    void SetMaker(Maker make, bool isTransient);

    static Any Own(void* service, void* whole, void (*destroy)(void* whole));

private:
    friend ServiceSlots;

    ServiceSlots& _registry;
    const std::type_info& _type;
    std::atomic<Any> _service;
    std::shared_ptr<Function<Any()>> _factory;
    bool _isTransient = false;
    bool _wasRegistered = false;  // at some time by somebody, not by look-ups alone
    bool _making = false;
};

// All slots of one registry. The lock is held while a service is made, which commonly looks up others.
struct ServiceSlots {
    std::recursive_mutex lock;
    std::vector<ServiceSlot*> all;

    ServiceSlots();
    void Clear(bool foundOnes);  // also those that nobody registered

    // Every registry as if the program had just started.
    static void ResetAll();
};

void WarnAbsent(const std::type_info& service);

// A registry of its own for each Policy:
//   KeepsTransient: transient services are made once and kept like others
//   ClearsFound: ShutDownAll also drops what a look-up made without any registration
template <class Policy>
class ServiceFactory {
public:
    template <class M>
    static Ref<M> GetService() {
        if constexpr (std::is_default_constructible_v<M>) return As<M>(SlotOf<M>().Get(&New<M, M>));
        else return As<M>(SlotOf<M>().Get(nullptr));
    }
    // Null unless it was made already. Never makes one.
    template <class M>
    static Ref<M> GetServiceIfExists() { return As<M>(SlotOf<M>().Find()); }
    template <class M>
    static bool ServiceExists() { return SlotOf<M>().Find() != nullptr; }
    template <class M>
    static bool ServiceRegistered() { return SlotOf<M>().IsRegistered(); }

    template <class M>
    static void Register(std::type_identity_t<Ref<M>> service) { SlotOf<M>().SetService(std::move(service).Shared()); }
    template <class M, std::derived_from<M> T>
    static void Register(bool isTransient = false) { SlotOf<M>().SetMaker(&New<M, T>, isTransient && !Policy::KeepsTransient); }
    template <class M>
    static void Register(std::type_identity_t<Function<Ref<M>()>> factory, bool isTransient = false) {
        SlotOf<M>().Set(nullptr, [factory = std::move(factory)] { return ServiceSlot::Any(factory().Shared()); }, isTransient && !Policy::KeepsTransient);
    }
    template <class M>
    static void Unregister() { SlotOf<M>().Set(nullptr, nullptr, false); }

    static void ShutDownAll() { Slots().Clear(Policy::ClearsFound); }

private:
    template <class M>
    static Ref<M> As(ServiceSlot::Any service) { return std::static_pointer_cast<M>(std::move(service)); }

    template <class M, class T>
    static ServiceSlot::Any New() {
        if constexpr (requires(T& t) { t.weak_from_this(); }) {
            return std::shared_ptr<M>(std::make_shared<T>());
        } else {
            struct Whole {
                T service = T();
            };
            auto* made = new Whole;
            return ServiceSlot::Own(static_cast<M*>(&made->service), made, [](void* whole) { delete static_cast<Whole*>(whole); });
        }
    }

    // Never destroyed: services are looked up until the program's last moment.
    static ServiceSlots& Slots() {
        static ServiceSlots& slots = *new ServiceSlots;
        return slots;
    }
    template <class M>
    static ServiceSlot& SlotOf() {
        static ServiceSlot& slot = *new ServiceSlot(Slots(), typeid(M));
        return slot;
    }
};

struct ClientServices {
    static constexpr bool KeepsTransient = false;
    static constexpr bool ClearsFound = false;
};
using CommonServiceFactory = ServiceFactory<ClientServices>;

// A member through which an object uses a service. It looks the service up whenever it is used, so that it always speaks
// to the one registered now, and does not own it, so that services may know each other. A transient one it keeps.
template <class T, class Factory = CommonServiceFactory>
class Service {
public:
    Ref<T> Get() const {
        if (auto service = Factory::template GetServiceIfExists<T>()) return service;
        if (_own) return _own;
        auto made = Factory::template GetService<T>();
        if (!Factory::template ServiceExists<T>()) _own = made;
        return made;
    }
    Ref<T> operator->() const { return Get(); }

private:
    mutable Ref<T> _own;
};

// Stands in for a neighbour that does not exist yet, with the neutral bodies that its interface gives. Its first look-up
// is logged.
template <class I>
class Absent final : public I {
public:
    Absent() { WarnAbsent(typeid(I)); }
};

}
