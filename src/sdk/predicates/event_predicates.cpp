/*
 * Turns each analytics event into the current event and then checks all conditions against it.
 * While a condition is evaluated, Predicates calls back into ReadAttribute() for the "Event"
 * namespace, which reads that same current event. The event must therefore be set before the
 * conditions are raised, and stay until they are done.
 */
#include "sdk/predicates/event_predicates.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

namespace Corvane {

// In a key, the dot separates the event from its parameter. Without this replacement,
// "Game.Completed" would be split as event "Game" and parameter "Completed".
static Text StandardName(const Text& name) {
    std::string plain = ToLower(name);
    std::ranges::replace(plain, '.', '_');
    return plain;
}

EventPredicates::EventPredicates() {
    // Predicates keeps this function, possibly for longer than this object exists. The weak
    // reference then yields no value.
    SdkService<Predicates>()->AddNamespace(
        "Event", [self = Weak(this)](const Text& key) { return self ? self->ReadAttribute(key) : Value(); });
    _eventSubscription = SdkService<Analytics>()->OnEvent.Connect(
        [this](const Text& name, const Value::Map& parameters) { HandleEvent(name, parameters); });
}

Connection EventPredicates::Add(const Text& predicate, Handler handler) {
    return _conditions.Connect([this, predicate, met = std::move(handler)](const Predicates& predicates) {
        if (!predicates.Eval(predicate)) return;
        Value::Map event{{"event_name", _currentEvent->name},
            {"event_time",
                (DateTime::UtcNow().Ticks() - DateTime::UnixEpochTicks) / TimeSpan::PerMillisecond}};
        for (auto& [key, value] : _currentEvent->parameters) event.TryAdd(key, value);
        met(event);
    });
}

Connection EventPredicates::AddLink(const Text& predicate, Text link) {
    return Add(predicate, [link = std::move(link)](auto&) { SdkService<CoreApi>()->OpenLink(link); });
}

void EventPredicates::HandleEvent(const Text& name, const Value::Map& parameters) {
    // A handler may cause another event. So the previous event is restored afterwards.
    auto previousEvent = std::exchange(_currentEvent, Event{StandardName(name), {}});
    for (auto& [key, value] : parameters) {
        // Members of enumerations are compared by their names.
        const bool isEnum = std::holds_alternative<Value::Enum>(value.AsVariant());
        _currentEvent->parameters.Set(StandardName(key), isEnum ? Value(value.ToText()) : value);
    }
    _conditions.RaiseGuarded("EventPredicates", *CorvaneServiceFactory::GetService<Predicates>());
    _currentEvent = std::move(previousEvent);
}

// During game_completed, the key "game_completed" gives true and "game_completed.win_state" gives
// the parameter. The key isn't converted to the standard form, so capitals in it never match.
Value EventPredicates::ReadAttribute(const Text& key) const {
    if (!_currentEvent) throw InvalidOperation("No event is being processed");
    const auto parts = Split(key, ".");
    if (parts.size() == 1) return parts[0] == _currentEvent->name;
    // Parameters of other events are unknown, not an error. So a comparison with = to a constant
    // is false during another event, but one with != is true.
    if (parts.size() != 2 || parts[0] != _currentEvent->name) return {};
    const Value* value = _currentEvent->parameters.Find(parts[1]);
    // The exception makes Eval() log an error and return false.
    if (!value) throw InvalidOperation(Concat("Could not find a value for the key '", parts[1], "'"));
    return *value;
}

}
