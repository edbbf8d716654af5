// Checks the rules that decide which players get something, such as EligibilityRules. Only the build uses this.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Throws if the game can't evaluate the rule, or if no player can ever meet it. `rule` is written as in
// content/server. The members of AND and OR have to be checked separately.
void CheckEligibilityRule(const Value& rule);

// Throws if no player can meet all of these rules at the same time. `segments` are those of segments.json.
void CheckEligibilityRules(const Value::List& rules, const Value& segments);

}
