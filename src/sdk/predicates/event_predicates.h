// Calls handlers when an event is reported that meets a condition:
//
//   auto lost = events->Add(R"(Event:game_completed.win_state = "LOST")",
//       [](const Value::Map& event) { … });
//   auto marathon = events->AddLink(R"(Event:game_completed.game_mode = "DUEL")", "vodivivoru://store");
//
// "Event:game_completed" is true during such an event, and "Event:game_completed.win_state" is one of its
// parameters. Names are written in lower case, with "_" in place of dots.
#pragma once
#include "base/signal.h"
#include "sdk/analytics/analytics.h"
#include "sdk/predicates/predicates.h"

namespace Corvane {

class EventPredicates : public Tracked {
public:
    EventPredicates();
    // `event` has the parameters, "event_name", and "event_time" in milliseconds since 1970.
    using Handler = Function<void(const Value::Map& event)>;
    Connection Add(const Text& predicate, Handler handler);
    Connection AddLink(const Text& predicate, Text link);

private:
    void HandleEvent(const Text& name, const Value::Map& parameters);
    Value ReadAttribute(const Text& key) const;

    struct Event {
        Text name;
        Value::Map parameters;
    };
    std::optional<Event> _currentEvent;  // the event that is being reported
    Signal<const Predicates&> _conditions;
    Connection _eventSubscription;
};

}
