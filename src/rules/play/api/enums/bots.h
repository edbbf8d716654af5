// Enumerations for computer opponents.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Numbers the strengths, identities and strategies of computer opponents. BotDifficultyKey and
// Difficulty are separate scales that share some names, so a value must not be cast from one to
// the other.
enum class BotDifficultyKey : int32_t {
    // The default is negative, so a zeroed key means BEGINNER and not DEFAULT.
    DEFAULT = -1,
    BEGINNER = 0,
    EASY = 1,
    MEDIUM = 2,
    HARD = 3,
    MASTER = 4,
    GRANDMASTER = 5,
    EDUCATION_FIRST_AVAILABLE_MOVE = 30,
};
ENUM_NAMES(BotDifficultyKey, DEFAULT, BEGINNER, EASY, MEDIUM, HARD, MASTER, GRANDMASTER,
    EDUCATION_FIRST_AVAILABLE_MOVE)

enum class BotIdentity : int32_t {
    UNKNOWN = 0,
    PRACTICE = 1,
    HIDDEN = 2,
    ONLINE_NOW = 3,
    FIRST_CHALLENGER = 4,
    DYNAMIC_FORCED = 5,
    SPECIAL_GUEST = 6,
};
ENUM_NAMES(
    BotIdentity, UNKNOWN, PRACTICE, HIDDEN, ONLINE_NOW, FIRST_CHALLENGER, DYNAMIC_FORCED, SPECIAL_GUEST)

enum class Difficulty : int32_t {
    RANDOM = 0,
    EASY = 1,
    MEDIUM = 2,
    HARD = 3,
    EXPERT = 4,
    // MASTER is 5 here but 4 in BotDifficultyKey, where 5 is GRANDMASTER.
    MASTER = 5,
    ELASTIC = 6,
    CURVE = 7,
};
ENUM_NAMES(Difficulty, RANDOM, EASY, MEDIUM, HARD, EXPERT, MASTER, ELASTIC, CURVE)

enum class BotStrategyType : int32_t { BINGO_MOVE_STRATEGY = 0, PREVENT_OPPONENT_BINGO_MOVE_STRATEGY = 1 };
ENUM_NAMES(BotStrategyType, BINGO_MOVE_STRATEGY, PREVENT_OPPONENT_BINGO_MOVE_STRATEGY)

}
