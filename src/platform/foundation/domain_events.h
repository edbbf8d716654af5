// The bus for domain events, by which the parts of the client tell each other what has happened.
//
//   DomainEvents::Raise(LevelUpEvent{...});
//
//   _connections +=
//       DomainEvents::RegisterDomainEventHandler<LevelUpEvent>([this](const LevelUpEvent& e) { ... });
//
//   class Badges : public IDomainEventHandler<LevelUpEvent>, public IDomainEventHandler<TimeEvent> {
//       Badges() { DomainEvents::RegisterDomainEventHandler(this); }  // for both types of events
//       void Handle(const LevelUpEvent& e) override;
//       void Handle(const TimeEvent& e) override;
//   };
//
// Raise calls the handlers before it returns, in the order of their registration. It goes by the type that
// the caller names: a handler of a base type doesn't get derived events. If a handler throws, the exception
// is logged and the others still run. Registering and unregistering take effect from the next Raise, but a
// handler that is destroyed isn't called any more. To be used on the main thread only.
#pragma once
#include "platform/foundation/server_events.h"

namespace Kindrel {

template <class T = void>
class IDomainEventHandler;

// The base of all handlers. It knows which types of events the object handles.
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

    struct HandledEvent {
        EventChannel* channel;
        void* self;
        void (*handle)(void* self, const void* event);
    };
    std::vector<HandledEvent> _handledEvents;
    Holder _life = Holder::OfNothing();  // ends with the object
};

template <class T>
class IDomainEventHandler : public virtual IDomainEventHandler<void> {
public:
    virtual void Handle(const T& evt) = 0;

protected:
    IDomainEventHandler() {
        _handledEvents.push_back({&EventChannel::Of<T>(), this, [](void* self, const void* event) {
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

    // The handler is called until the Connection ends. If the server can push the event, this also makes its
    // type known to ServerEvents.
    template <class M>
    static Connection RegisterDomainEventHandler(std::type_identity_t<Function<void(const M&)>> handler) {
        if constexpr (ServerEventData<M>) ServerEvents::RegisterServerEvent<M>();
        return EventChannel::Of<M>().Add(
            [handler = std::move(handler)](const void* event) { handler(*static_cast<const M*>(event)); });
    }

    // Register an object for one type of event, or for all that it handles. An object that is registered
    // twice is called twice. The second function doesn't make the types known to ServerEvents.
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

    static void ShutDown();  // removes all handlers

private:
    static void Register(IDomainEventHandler<>* handler, const EventChannel* onlyChannel);
    static void Unregister(IDomainEventHandler<>* handler, const EventChannel* onlyChannel);
};

}
