// What follows from the kind, the mode and the options of a game.
#pragma once
#include "base/date_time.h"
#include "rules/play/api/enums/bots.h"
#include "rules/board/mode_rules.h"

namespace Lexaro {

inline bool IsValidCombination(GameType type, GameMode mode) {
    return ModeRules::Types(mode).Has(type);
}

// The time each player has, and how much longer they may take at a price. 45 and 15 minutes for an unknown kind.
TimeSpan GetTimeLimit(OverTimeType type);
TimeSpan GetOverTime(OverTimeType type);

// What a player gets whose word was challenged in vain.
inline int GetRewardScore(TurnChallengeType type) {
    return type == TurnChallengeType::FivePoint ? 5 : 0;
}

// The setting that says how a computer opponent plays: by "ai" or "ai-…" and its difficulty.
std::string ToAiConfigKey(std::optional<BotDifficultyKey> difficulty, const Text& aiType);
BotDifficultyKey ToBotDifficultyKey(const Text& key);  // which of them the name of a setting speaks of

}
