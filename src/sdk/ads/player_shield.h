// Some players are to see no advert, or none for the moment: rules of the remote configuration say which.
//
//   {"predicate": "User:Spend > 20"}, tagged rule_static (decided once a run) or rule_dynamic (asked each time)
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {
class ConfigType;
}

namespace Harbix {

class PlayerShield {
public:
    // The rule that holds, for the log; "" when none does.
    Text Static() const;
    Text Dynamic() const;
    static Text FirstThatHolds(const Corvane::ConfigType& rules, const Text& tag);

private:
    mutable std::optional<Text> _static;
};

}
