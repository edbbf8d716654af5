#include "sdk/predicates/event_predicates.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

namespace Corvane {

static Text Standardized(const Text& name) {
    std::string plain = ToLower(name);
    std::ranges::replace(plain, '.', '_');
    return plain;
}

EventPredicates::EventPredicates() {
    SdkService<Predicates>()->AddNamespace(
        "Event", [self = Weak(this)](const Text& key) { return self ? self->Read(key) : Value(); });
    _events = SdkService<Analytics>()->OnEvent.Connect(
        [this](const Text& name, const Value::Map& parameters) { Try(name, parameters); });
}

Connection EventPredicates::Add(const Text& predicate, Handler met) {
    return _conditions.Connect([this, predicate, met = std::move(met)](const Predicates& predicates) {
        if (!predicates.Eval(predicate)) return;
        Value::Map event{{"event_name", _current->name},
            {"event_time",
                (DateTime::UtcNow().Ticks() - DateTime::UnixEpochTicks) / TimeSpan::PerMillisecond}};
        for (auto& [key, value] : _current->parameters) event.TryAdd(key, value);
        met(event);
    });
}

Connection EventPredicates::AddLink(const Text& predicate, Text link) {
    return Add(predicate, [link = std::move(link)](auto&) { SdkService<CoreApi>()->OpenLink(link); });
}

void EventPredicates::Try(const Text& name, const Value::Map& parameters) {
    // A handler may cause another event. So the previous event is restored afterwards.
    auto before = std::exchange(_current, Event{Standardized(name), {}});
    for (auto& [key, value] : parameters) {
        // Members of enumerations are compared by their names.
        const bool isEnum = std::holds_alternative<Value::Enum>(value.Inside());
        _current->parameters.Set(Standardized(key), isEnum ? Value(value.ToText()) : value);
    }
    _conditions.RaiseGuarded("EventPredicates", *CorvaneServiceFactory::GetService<Predicates>());
    _current = std::move(before);
}

Value EventPredicates::Read(const Text& key) const {
    if (!_current) throw InvalidOperation("No event is being processed");
    const auto parts = Split(key, ".");
    if (parts.size() == 1) return parts[0] == _current->name;
    if (parts.size() != 2 || parts[0] != _current->name) return {};
    const Value* value = _current->parameters.Find(parts[1]);
    if (!value) throw InvalidOperation(Concat("Could not find a value for the key '", parts[1], "'"));
    return *value;
}

}
