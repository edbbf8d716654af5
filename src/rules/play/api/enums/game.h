// Enumerations for games, players and turns.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// Numbers the kinds of player, game, turn and overtime, with printable names for each enum.
// PlayerType belongs to the Kindrel namespace, the others to Lexaro. The meaning of 0 differs
// between them, so a zeroed field may be a real choice in one enum and a blank in another.
enum class PlayerType : int8_t { Human = 0, Bot = 1, Supernatural = 2, LoadTesting = 3 };
ENUM_NAMES(PlayerType, Human, Bot, Supernatural, LoadTesting)

}

namespace Lexaro {

// UNDEFINED is 2 here, so a zeroed brand reads as KESTROW and has to be set explicitly to count as
// undefined.
enum class GameBrand : int32_t { KESTROW = 0, VELMORA = 1, UNDEFINED = 2 };
ENUM_NAMES(GameBrand, KESTROW, VELMORA, UNDEFINED)

enum class GameMode : int32_t {
    // The unknown mode is -1 because 0 is already CLASSIC.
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
ENUM_NAMES(GameMode, UNKNOWN, CLASSIC, MODERN, TOURNAMENT, SIT_N_GO, EXPRESS, DUEL, DAILY_PUZZLE, GAUNTLET,
    ADVENTURE, SHOWDOWN, BLITZ, LEXARO_DOT_COM, EDUCATION, MODERN_PVE)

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

enum class OverTimeType : int32_t {
    UNKNOWN = 0,
    // The first four values and the last four run in parallel: adding 4 keeps the first number of
    // the name and turns the second into 0, as from OVERTIME_3_1 (1) to OVERTIME_3_0 (5).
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
    // CompleteTurnActionBase::TurnType() has no row for this value or the next.
    RevertLastTurn = 5,
    ChallengeWord = 6,
};
ENUM_NAMES(TurnActionType, PlaceWord, Pass, SwapLetters, WordPuzzleWordSubmit, WordPuzzleBoardReset,
    RevertLastTurn, ChallengeWord)

enum class TurnChallengeType : int32_t { Void = 0, Double = 1, FivePoint = 2 };
ENUM_NAMES(TurnChallengeType, Void, Double, FivePoint)

enum class WinningCondition : uint8_t { TARGET_SCORE = 1, FINISH_LINE = 2 };
// Neither condition is 0, so a zeroed byte matches none of them.
ENUM_NAMES(WinningCondition, TARGET_SCORE, FINISH_LINE)

enum class LexaroPlayerStatus : int32_t { Pending = 0, Play = 1, Left = 2 };
ENUM_NAMES(LexaroPlayerStatus, Pending, Play, Left)

}
