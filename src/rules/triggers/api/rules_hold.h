// Evaluates the rules of one entry among many, such as an offer. If a rule is invalid, the result is false
// and the log has the error. So an invalid entry doesn't affect the others.
#pragma once
#include "rules/triggers/api/rule_engine_service.h"

namespace Harbix {

// User 0 stands for the signed-in player.
bool RulesHold(const std::vector<Ref<RuleDto>>& rules, int userId = 0);

}
