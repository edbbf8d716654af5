// What analytics are told of the boosters in an action that is posted: JSON objects, one after the other.
#pragma once
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// The action is the game's newest. Of a boost, what it offered; of a turn, what came of those before it; else nothing.
std::string BoostUsageData(const GameDetailDto& game, const Ref<ActionBase>& action);

}
