// The ways in which the phase-based opponent chooses a move, asked one after the other until one decides. One that does not may
// narrow the choice for the next.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/bots/ai_turn.h"

namespace Lexaro {

// None: it lays no word.
std::optional<int> ChooseMove(const AiTurn& turn, std::span<const BotStrategyType> enabled, IRandom& random);

}
