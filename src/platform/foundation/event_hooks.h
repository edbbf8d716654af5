// Hooks into the domain events: for tools that watch all events, and for code that has to prepare something
// before the first event of a type. DomainEvents::ShutDown removes the hooks, too.
#pragma once
#include "platform/foundation/event_channel.h"

namespace Kindrel::EventHooks {

// `onRaise` sees each event once, before the handlers. `onHandle` sees it before each handler.
using Observer = Function<void(const std::type_info& type, const void* event)>;
void Observe(Observer onRaise, Observer onHandle = nullptr);

using Replay = Function<void()>;  // raises a copy of the event later
// `mayPass` is called with the channel's first event. If it returns false, the handlers don't get the event.
void InterceptFirstEvent(const EventChannel& channel, Function<bool(const void* event)> mayPass);

// The same for one type of event.
template <class M>
void OnFirstRaise(std::type_identity_t<Function<bool(const M& event, Replay replay)>> mayPass) {
    InterceptFirstEvent(EventChannel::Of<M>(), [ask = std::move(mayPass)](const void* event) {
        const M& raised = *static_cast<const M*>(event);
        return ask(raised, [raised] { EventChannel::Of<M>().Raise(&raised); });
    });
}

}
