// Describes for analytics what boosters have offered, and whether the player has followed them.
#pragma once
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// `action` is the newest one of the game. For a boost, the result says what it offered; for a turn, what the
// player made of the boosts used in it. It consists of JSON objects, one after another. For any other action,
// it is empty.
std::string BoostUsageData(const GameDetailDto& game, const Ref<ActionBase>& action);

}
