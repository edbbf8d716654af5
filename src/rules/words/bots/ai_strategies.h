// The strategies by which the phase-based computer player chooses a move. They run one after the other
// until one of them decides. The others may still narrow down the choice.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/bots/ai_turn.h"

namespace Lexaro {

// Returns an index in `turn.Moves`, or nothing if no word should be laid.
std::optional<int> ChooseMove(
    const AiTurn& turn, std::span<const BotStrategyType> enabledStrategies, IRandom& random);

}
