// For tools that watch the bus, and for whoever must be ready before the first event of a type comes. They go with the handlers.
#pragma once
#include "platform/foundation/event_channel.h"

namespace Kindrel::EventHooks {

// Sees each event before its handlers do, and again before each of them.
using Observer = Function<void(const std::type_info& type, const void* event)>;
void Observe(Observer onRaise, Observer onHandle = nullptr);

// Asked once, before the first event of the type is told. False holds that event back until `replay` is called.
using Replay = Function<void()>;
void HoldFirst(const EventChannel& channel, Function<bool(const void* event)> ask);

template <class M>
void OnFirstRaise(std::type_identity_t<Function<bool(const M& event, Replay replay)>> ask) {
    HoldFirst(EventChannel::Of<M>(), [ask = std::move(ask)](const void* event) {
        const M& raised = *static_cast<const M*>(event);
        return ask(raised, [raised] { EventChannel::Of<M>().Raise(&raised); });
    });
}

}
