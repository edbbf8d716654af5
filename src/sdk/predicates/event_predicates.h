// Conditions on what happens in the game, tried at each event that is reported:
//
//   auto lost = events->Add(R"(Event:game_completed.win_state = "LOST")", [](const Value::Map& event) { … });
//   auto marathon = events->AddLink(R"(Event:game_completed.game_mode = "DUEL")", "vodivivoru://store");
//
// "Event:game_completed" is true during such an event; "Event:game_completed.win_state" is one of its parameters. Names are in
// lower case here, with "_" for a dot. Nothing is tried while nobody has asked.
#pragma once
#include "base/signal.h"
#include "sdk/analytics/analytics.h"
#include "sdk/predicates/predicates.h"

namespace Corvane {

class EventPredicates : public Tracked {
public:
    EventPredicates();
    // its parameters, "event_name", and "event_time" in milliseconds since 1970
    using Handler = Function<void(const Value::Map& event)>;
    Connection Add(const Text& predicate, Handler met);
    Connection AddLink(const Text& predicate, Text link);

private:
    void Try(const Text& name, const Value::Map& parameters);
    Value Read(const Text& key) const;

    struct Event {
        Text name;
        Value::Map parameters;
    };
    std::optional<Event> _current;
    Signal<const Predicates&> _conditions;
    Connection _events;
};

}
