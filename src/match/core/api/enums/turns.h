// Kinds of turns, and how a turn is judged and celebrated.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Sets the numbers that stand for whose turn it is, what kind of turn was made, how a placement
// was judged and how it is celebrated. Each enum has a 32-bit integer underneath, and its
// ENUM_NAMES list repeats the members by hand, so a new member must be entered in both. The values
// are written out, so the order of the members can change without changing what a stored number
// means.
enum class CurrentPlayer : int32_t { SELF = 0, OPPONENT = 1 };
ENUM_NAMES(CurrentPlayer, SELF, OPPONENT)

enum class TurnType : int32_t {
    PLAY = 0,
    SWAP = 1,
    PASS = 2,
    AUTOPASS = 3,  // the player's time has run out
    RESHUFFLE = 4,
    // BoardBoosts::FindUse looks only at turns of this kind when it searches for an earlier use of
    // a booster.
    BOOST = 100,
    REWARD = 200,
    MULTIPLAYER_LEAVE = 300,
    MULTIPLAYER_LEAVE_OUT_OF_TURN = 400,
    GAME_OVER = 666,
};
ENUM_NAMES(TurnType, PLAY, SWAP, PASS, AUTOPASS, RESHUFFLE, BOOST, REWARD, MULTIPLAYER_LEAVE,
    MULTIPLAYER_LEAVE_OUT_OF_TURN, GAME_OVER)

// The values below 100 are those of BoardSubmitState. Its 7, NO_PLACED_TILES, occurs here without a name.
enum class PlayWordStatus : int32_t {
    // Being 0, this is also what a value-initialized status holds, so a failure has to be set
    // explicitly.
    VALID = 0,
    ERROR_NON_LINEAR = 1,
    ERROR_SINGLE_LETTER = 2,
    ERROR_INVALID_WORD_FORMED = 3,
    ERROR_INVALID_START_POSITION = 4,
    ERROR_NOT_BUILT_FROM_EXISTING_LETTERS = 5,
    ERROR_GAPS_IN_PLACEMENT = 6,
    ERROR_NOT_YOUR_TURN = 100,
    ERROR_NO_TILES = 101,
    ERROR_INVALID_ARGUMENTS = 102,
    // BoardBoosts::FindBestMove answers with a turn of this status when its search fails.
    ERROR = 404,
    PLAYED = 500,
};
ENUM_NAMES(PlayWordStatus, VALID, ERROR_NON_LINEAR, ERROR_SINGLE_LETTER, ERROR_INVALID_WORD_FORMED,
    ERROR_INVALID_START_POSITION, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS, ERROR_GAPS_IN_PLACEMENT,
    ERROR_NOT_YOUR_TURN, ERROR_NO_TILES, ERROR_INVALID_ARGUMENTS, ERROR, PLAYED)

// How much a turn is celebrated.
enum class CELEBRATION_STATES : int32_t {
    NONE = 0,
    // The value is one more than the tier, because 0 is taken by NONE: tier three is 4.
    TIER_ZERO = 1,
    TIER_ONE = 2,
    TIER_TWO = 3,
    TIER_THREE = 4,
    TIER_FOUR = 5,
    CELEBRATION_OVER = 6,
    CELEBRATION_GAUNTLET_BONUS = 7,
    BEST_MOVE_FOUND_BOOSTER = 8,
    LUCKY_WORD_BOOSTER = 9,
};
ENUM_NAMES(CELEBRATION_STATES, NONE, TIER_ZERO, TIER_ONE, TIER_TWO, TIER_THREE, TIER_FOUR, CELEBRATION_OVER,
    CELEBRATION_GAUNTLET_BONUS, BEST_MOVE_FOUND_BOOSTER, LUCKY_WORD_BOOSTER)

enum class WordRequestType : int32_t { ALL = 0, VALID = 1, ERROR = 2 };
ENUM_NAMES(WordRequestType, ALL, VALID, ERROR)

enum class WordDirection : int32_t { UNKNOWN = 0, HORIZONTAL = 1, VERTICAL = 2 };
ENUM_NAMES(WordDirection, UNKNOWN, HORIZONTAL, VERTICAL)

enum class CelebrationTurnType : int32_t { BEST_WORD = 0, LONGEST_WORD = 1, GAME_OVER = 2 };
ENUM_NAMES(CelebrationTurnType, BEST_WORD, LONGEST_WORD, GAME_OVER)

}
