// For one entry among many: rules that make no sense cost the player that entry alone, and the log says why.
#pragma once
#include "rules/triggers/api/rule_engine_service.h"

namespace Harbix {

bool RulesHold(const std::vector<Ref<RuleDto>>& rules, int userId = 0);  // user 0 is whoever is signed in

}
