// The bus on which the client's rooms tell each other what happened.
//
//   DomainEvents::Raise(LevelUpEvent{...});
//
//   _connections += DomainEvents::RegisterDomainEventHandler<LevelUpEvent>([this](const LevelUpEvent& e) { ... });
//
//   class Badges : public IDomainEventHandler<LevelUpEvent>, public IDomainEventHandler<TimeEvent> {
//       Badges() { DomainEvents::RegisterDomainEventHandler(this); }   // for both
//       void Handle(const LevelUpEvent& e) override;
//       void Handle(const TimeEvent& e) override;
//   };
//
// Handlers run at once, in the order of their registration. The event's type is that of the call, not of the object: a
// handler of a base type does not hear derived events. One that fails is logged and the others still run. Registering and
// unregistering take effect from the next raise; a handler that is destroyed falls silent at once. Main thread only.
#pragma once
#include "platform/foundation/server_events.h"

namespace Kindrel {

template <class T = void>
class IDomainEventHandler;

// What all handlers have in common: the list of event types they handle.
template <>
class IDomainEventHandler<void> {
public:
    IDomainEventHandler(const IDomainEventHandler&) = delete;
    virtual ~IDomainEventHandler() = default;

protected:
    IDomainEventHandler() = default;

private:
    friend class DomainEvents;
    template <class T>
    friend class IDomainEventHandler;

    struct Handled {
        EventChannel* channel;
        void* self;
        void (*handle)(void* self, const void* event);
    };
    std::vector<Handled> _handled;
    Holder _life = Holder::OfNothing();
};

template <class T>
class IDomainEventHandler : public virtual IDomainEventHandler<void> {
public:
    virtual void Handle(const T& evt) = 0;

protected:
    IDomainEventHandler() {
        _handled.push_back({&EventChannel::Of<T>(), this, [](void* self, const void* event) {
                                static_cast<IDomainEventHandler*>(self)->Handle(
                                    *static_cast<const T*>(event));
                            }});
    }
};

class DomainEvents {
public:
    template <class M>
    static void Raise(const M& event) {
        EventChannel::Of<M>().Raise(&event);
    }

    // Called until the connection ends. An event that the server may push becomes known to ServerEvents.
    template <class M>
    static Connection RegisterDomainEventHandler(std::type_identity_t<Function<void(const M&)>> handler) {
        if constexpr (ServerEventData<M>) ServerEvents::RegisterServerEvent<M>();
        return EventChannel::Of<M>().Add(
            [handler = std::move(handler)](const void* event) { handler(*static_cast<const M*>(event)); });
    }

    // For one event type, or for all that the object handles. One registered twice is called twice.
    template <class M>
    static void RegisterDomainEventHandler(std::type_identity_t<IDomainEventHandler<M>>* handler) {
        if constexpr (ServerEventData<M>) ServerEvents::RegisterServerEvent<M>();
        Register(handler, &EventChannel::Of<M>());
    }
    static void RegisterDomainEventHandler(IDomainEventHandler<>* handler) { Register(handler, nullptr); }

    template <class M>
    static void UnregisterDomainEventHandler(std::type_identity_t<IDomainEventHandler<M>>* handler) {
        Unregister(handler, &EventChannel::Of<M>());
    }
    static void UnregisterDomainEventHandler(IDomainEventHandler<>* handler) { Unregister(handler, nullptr); }

    static void ShutDown();  // no handler is left

private:
    static void Register(IDomainEventHandler<>* handler, const EventChannel* only);
    static void Unregister(IDomainEventHandler<>* handler, const EventChannel* only);
};

}
