#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class PlayerType : int8_t { Human = 0, Bot = 1, Supernatural = 2, LoadTesting = 3 };
ENUM_NAMES(PlayerType, Human, Bot, Supernatural, LoadTesting)

}

namespace Lexaro {

enum class GameBrand : int32_t { KESTROW = 0, VELMORA = 1, UNDEFINED = 2 };
ENUM_NAMES(GameBrand, KESTROW, VELMORA, UNDEFINED)

enum class GameMode : int32_t {
    UNKNOWN = -1,
    CLASSIC = 0,
    MODERN = 1,
    TOURNAMENT = 2,
    SIT_N_GO = 3,
    EXPRESS = 4,
    DUEL = 5,
    DAILY_PUZZLE = 6,
    GAUNTLET = 7,
    ADVENTURE = 8,
    SHOWDOWN = 9,
    BLITZ = 10,
    LEXARO_DOT_COM = 11,
    EDUCATION = 12,
    MODERN_PVE = 13,
};
ENUM_NAMES(GameMode, UNKNOWN, CLASSIC, MODERN, TOURNAMENT, SIT_N_GO, EXPRESS, DUEL, DAILY_PUZZLE, GAUNTLET, ADVENTURE,
    SHOWDOWN, BLITZ, LEXARO_DOT_COM, EDUCATION, MODERN_PVE)

enum class GameType : int32_t {
    UNDEFINED = 0,
    LEXARO = 6,
    RARADID = 7,
    WORD_FIND = 8,
    ANAGRAM = 9,
};
ENUM_NAMES(GameType, UNDEFINED, LEXARO, RARADID, WORD_FIND, ANAGRAM)

enum class GameStyle : int32_t { ALL = 0, CONTEMPORARY = 1, NON_TOURNAMENT_STYLE = 2, TOURNAMENT_STYLE = 3 };
ENUM_NAMES(GameStyle, ALL, CONTEMPORARY, NON_TOURNAMENT_STYLE, TOURNAMENT_STYLE)

enum class InstanceCountType : int32_t { FIRST = 0, EACH = 1, DISTINCT = 2 };
ENUM_NAMES(InstanceCountType, FIRST, EACH, DISTINCT)

// What a challenge may ask of a turn or a game, and how its numbers are compared.
enum class TrackerParamType : int32_t {
    UNKNOWN = 0,
    LOCALE = 1,
    GAME_ACTION_TYPE = 9,
    TURN_TYPE = 10,
    TURN_SCORE = 11,
    BOOST_TYPE = 15,
    WORD_FORMED = 20,
    WORD_FORMED_LETTER = 21,
    WORD_FORMED_LENGTH = 22,
    WORD_FORMED_COUNT = 23,
    WORD_SUFFIX = 26,
    WORD_PREFIX = 27,
    WORD_PART = 28,
    WORD_FORMED_SCORE = 32,
    TILE_PLAYED = 40,
    PREMIUM_SQUARE = 49,
    BLANK_TILE = 50,
    TILE_SUFFIX = 51,
    TILE_PREFIX = 52,
    START_CONTEXT = 60,
    GAME_SCORE = 61,
    UNIQUE_ACTION = 62,
    THRESHOLD_REWARD_LEVEL = 80,
    GAME_SCORE_ADVANTAGE = 81,
    CHALLENGE_ID = 120,
    COMMODITY_KEY = 130,
    COMMODITY_CATEGORY_KEY = 131,
    FEATURE_UNLOCKED = 140,
    TOURNAMENT_PLACEMENT = 150,
    DUEL_STREAK = 151,
    STAT_KEY = 160,
    TARGET_USER_ID = 201,
    TARGET_USER_NAME = 202,
};
enum class CountMatchCondition : int32_t { MORE_THAN_EQUAL = 0, LESS_THAN_EQUAL = 1, EQUALS = 2, NOT_EQUAL = 3 };

enum class OverTimeType : int32_t {
    UNKNOWN = 0,
    OVERTIME_3_1 = 1,
    OVERTIME_15_5 = 2,
    OVERTIME_25_10 = 3,
    OVERTIME_45_15 = 4,
    OVERTIME_3_0 = 5,
    OVERTIME_15_0 = 6,
    OVERTIME_25_0 = 7,
    OVERTIME_45_0 = 8,
};
ENUM_NAMES(OverTimeType, UNKNOWN, OVERTIME_3_1, OVERTIME_15_5, OVERTIME_25_10, OVERTIME_45_15, OVERTIME_3_0,
    OVERTIME_15_0, OVERTIME_25_0, OVERTIME_45_0)

enum class TurnActionType : int32_t {
    PlaceWord = 0,
    Pass = 1,
    SwapLetters = 2,
    WordPuzzleWordSubmit = 3,
    WordPuzzleBoardReset = 4,
    RevertLastTurn = 5,
    ChallengeWord = 6,
};
ENUM_NAMES(TurnActionType, PlaceWord, Pass, SwapLetters, WordPuzzleWordSubmit, WordPuzzleBoardReset, RevertLastTurn,
    ChallengeWord)

enum class TurnChallengeType : int32_t { Void = 0, Double = 1, FivePoint = 2 };
ENUM_NAMES(TurnChallengeType, Void, Double, FivePoint)

enum class WinningCondition : uint8_t { TARGET_SCORE = 1, FINISH_LINE = 2 };
ENUM_NAMES(WinningCondition, TARGET_SCORE, FINISH_LINE)

enum class LexaroPlayerStatus : int32_t { Pending = 0, Play = 1, Left = 2 };
ENUM_NAMES(LexaroPlayerStatus, Pending, Play, Left)

}
