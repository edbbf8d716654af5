// Enumerations for actions and for the ends of games.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Numbers the broad kinds of action, the reasons for a game's end and the ways a player can leave,
// and gives them printable names. ActionBase::ActionType() maps record classes to the first enum,
// several classes often sharing one value. ToGameOverReason() links the other two.
enum class ActionType : int32_t {
    UNKNOWN = 0,
    GAME_OVER = 1,
    COMPLETE_TURN = 2,
    USE_BOOST = 3,
    START_GAME = 4,
    MINIGAME = 5,
    TOURNAMENT_ACTION = 6,
    META_GAME = 7,
    SYNCHRONIZATION = 8,
    LEAVE = 9,
    REVERT_LAST_TURN = 10,
    CHALLENGE_WORD = 11,
    OVERTIME_LIMIT = 12,
    SCORE_CALCULATION = 13,
    CHECK_OVERTIME_CALCULATION = 14,
    CHALLENGE_REWARD = 15,
    GAME_OVER_WAITING = 16,
    PLAYER_JOIN_GAME = 17,
};
// This list repeats the enumerators by hand, so a new one above has to be added here as well.
ENUM_NAMES(ActionType, UNKNOWN, GAME_OVER, COMPLETE_TURN, USE_BOOST, START_GAME, MINIGAME, TOURNAMENT_ACTION,
    META_GAME, SYNCHRONIZATION, LEAVE, REVERT_LAST_TURN, CHALLENGE_WORD, OVERTIME_LIMIT, SCORE_CALCULATION,
    CHECK_OVERTIME_CALCULATION, CHALLENGE_REWARD, GAME_OVER_WAITING, PLAYER_JOIN_GAME)

enum class GameOverReason : int32_t {
    UNKNOWN = 0,
    USER_REJECTED = 1,
    USER_RESIGNED = 2,
    RAN_OUT_OF_TIME = 3,
    RAN_OUT_OF_TURNS = 4,
    LAST_TILE_PLAYED = 5,
    NO_MORE_VALID_MOVES = 6,
    SIX_ZERO_RULE_GAME_OVER = 7,
    USER_RESIGNED_OUT_OF_TURN = 8,
    TARGET_SCORE_REACHED = 9,
    FINISH_LINE_REACHED = 10,
    WINNING_CONDITIONS_REACHED = 11,
    USER_DISCONNECTED = 12,
    MATCH_CANCELLED = 13,
};
ENUM_NAMES(GameOverReason, UNKNOWN, USER_REJECTED, USER_RESIGNED, RAN_OUT_OF_TIME, RAN_OUT_OF_TURNS,
    LAST_TILE_PLAYED, NO_MORE_VALID_MOVES, SIX_ZERO_RULE_GAME_OVER, USER_RESIGNED_OUT_OF_TURN,
    TARGET_SCORE_REACHED, FINISH_LINE_REACHED, WINNING_CONDITIONS_REACHED, USER_DISCONNECTED, MATCH_CANCELLED)

enum class PlayerLeaveType : int32_t { Reject = 0, Resign = 1, ResignOutOfTurn = 2 };
ENUM_NAMES(PlayerLeaveType, Reject, Resign, ResignOutOfTurn)

constexpr GameOverReason ToGameOverReason(PlayerLeaveType type) {
    using enum GameOverReason;
    // The position in the array is the numeric value of PlayerLeaveType, so the order must follow
    // that enum: ResignOutOfTurn is 2 and picks the third entry, USER_RESIGNED_OUT_OF_TURN.
    constexpr GameOverReason reasons[] = {USER_REJECTED, USER_RESIGNED, USER_RESIGNED_OUT_OF_TURN};
    // The cast to unsigned turns a negative value into a huge one, so -1 fails the same bounds
    // check as 3 and gives UNKNOWN.
    return unsigned(type) < std::size(reasons) ? reasons[int(type)] : UNKNOWN;
}

}
