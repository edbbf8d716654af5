// Protects some players from adverts, always or for the moment. The rules are in the remote configuration:
//
//   {"predicate": "Device:TimeZoneOffset >= 60"}
//
// The tag "rule_static" marks rules that are evaluated once in each run, "rule_dynamic" those that are
// evaluated each time.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {
class ConfigType;
}

namespace Harbix {

class PlayerShield {
public:
    // A description of the first rule that applies, for the log, or "" if none does.
    Text StaticReason() const;
    Text DynamicReason() const;
    static Text FirstMatchingRule(const Corvane::ConfigType& rules, const Text& tag);

private:
    mutable std::optional<Text> _staticReason;
};

}
