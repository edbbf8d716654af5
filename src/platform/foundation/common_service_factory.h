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

// What a registry knows of one service type.
struct ServiceSlot {
    bool registered = false;  // at some time by somebody, not by look-ups alone
    bool making = false;

    virtual void Clear() = 0;

protected:
    ~ServiceSlot() = default;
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

[[noreturn]] void ThrowNotRegistered(const std::type_info& service);
[[noreturn]] void ThrowNeedsItself(const std::type_info& service);
void WarnAbsent(const std::type_info& service);

// A registry of its own for each Policy:
//   KeepsTransient: transient services are made once and kept like others
//   ClearsFound: ShutDownAll also drops what a look-up made without any registration
template <class Policy>
class ServiceFactory {
public:
    template <class M>
    static Ref<M> GetService() {
        if (auto service = SlotOf<M>().service.load()) return service;
        return SlotOf<M>().Make();
    }
    // Null unless it was made already. Never makes one.
    template <class M>
    static Ref<M> GetServiceIfExists() { return SlotOf<M>().service.load(); }
    template <class M>
    static bool ServiceExists() { return SlotOf<M>().service.load() != nullptr; }
    template <class M>
    static bool ServiceRegistered() {
        std::lock_guard hold(Slots().lock);
        return SlotOf<M>().factory || ServiceExists<M>();
    }

    template <class M>
    static void Register(std::type_identity_t<Ref<M>> service) {
        if (!service) throw NullReference(std::string("An empty service was registered: ") + typeid(M).name());
        SlotOf<M>().Set(std::move(service), nullptr, false);
    }
    template <class M, std::derived_from<M> T>
    static void Register(bool isTransient = false) {
        SlotOf<M>().Set(nullptr, [] { return Ref<M>(Make<T>()); }, isTransient);
    }
    template <class M>
    static void Register(std::type_identity_t<Function<Ref<M>()>> factory, bool isTransient = false) {
        SlotOf<M>().Set(nullptr, std::move(factory), isTransient);
    }
    template <class M>
    static void Unregister() { SlotOf<M>().Set(nullptr, nullptr, false); }

    static void ShutDownAll() { Slots().Clear(Policy::ClearsFound); }

private:
    template <class M>
    struct Slot final : ServiceSlot {
        std::atomic<std::shared_ptr<M>> service;
        std::shared_ptr<Function<Ref<M>()>> factory;
        bool isTransient = false;

        Slot() {
            std::lock_guard hold(Slots().lock);
            Slots().all.push_back(this);
        }

        void Set(Ref<M> newService, Function<Ref<M>()> newFactory, bool transient) {
            std::shared_ptr<M> old;  // goes once the lock is free
            std::lock_guard hold(Slots().lock);
            factory = newFactory ? std::make_shared<Function<Ref<M>()>>(std::move(newFactory)) : nullptr;
            isTransient = transient;
            registered = true;
            old = service.exchange(std::move(newService).Shared());
        }
        void Clear() override { Set(nullptr, nullptr, false); }

        Ref<M> Make() {
            std::lock_guard hold(Slots().lock);
            if (auto made = service.load()) return made;
            if (making) ThrowNeedsItself(typeid(M));
            struct Making {
                bool& flag;
                ~Making() { flag = false; }
            } guard{making = true};
            Ref<M> made = MakeNew();
            if (!isTransient || Policy::KeepsTransient) service = made.Shared();
            return made;
        }
        Ref<M> MakeNew() {
            if (auto make = factory) return (*make)();
            if constexpr (std::is_default_constructible_v<M> && !std::is_abstract_v<M>) {
                return Base::Make<M>();
            } else {
                ThrowNotRegistered(typeid(M));
            }
        }
    };

    // Never destroyed: services are looked up until the program's last moment.
    static ServiceSlots& Slots() {
        static ServiceSlots& slots = *new ServiceSlots;
        return slots;
    }
    template <class M>
    static Slot<M>& SlotOf() {
        static Slot<M>& slot = *new Slot<M>;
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
