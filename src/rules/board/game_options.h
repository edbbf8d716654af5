// Rules that depend only on the type, the mode or the options of a game.
#pragma once
#include "base/date_time.h"
#include "rules/play/api/enums/bots.h"
#include "rules/board/mode_rules.h"

namespace Lexaro {

inline bool IsValidCombination(GameType type, GameMode mode) {
    return ModeRules::Types(mode).Has(type);
}

// The time that each player has, and the overtime, which costs points. 45 and 15 minutes for an unknown type.
TimeSpan GetTimeLimit(OverTimeType type);
TimeSpan GetOverTime(OverTimeType type);

// The points for a player whose word was valid although an opponent has challenged it.
inline int GetRewardScore(TurnChallengeType type) {
    return type == TurnChallengeType::FivePoint ? 5 : 0;
}

// The name of the setting that controls how a computer opponent plays. `aiType` is "ai" or begins with "ai-".
std::string ToAiConfigKey(std::optional<BotDifficultyKey> difficulty, const Text& aiType);
// The difficulty that the name of such a setting contains.
BotDifficultyKey ToBotDifficultyKey(const Text& key);

}
