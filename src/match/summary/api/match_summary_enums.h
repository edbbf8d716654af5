// How a match ended, as the player sees it.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class MatchSummaryWinStates : int32_t { UNKNOWN = 0, WIN = 1, LOSE = 2, DRAW = 3 };
ENUM_NAMES(MatchSummaryWinStates, UNKNOWN, WIN, LOSE, DRAW)

// The name of the state in funnels and analytics events.
constexpr const char* GetWinStateCreateContextValue(MatchSummaryWinStates state) {
    using enum MatchSummaryWinStates;
    switch (state) {
        case WIN: return "Win";
        case LOSE: return "Lost";
        case DRAW: return "Draw";
        default: return "Unknown";
    }
}

enum class MatchSummaryGameOverReason : int32_t {
    GAME_OVER = 0,
    OPPONENT_REJECTED = 1,
    OPPONENT_RESIGNED = 2,  // the last of several opponents
    OPPONENT_PLAYED_LAST_TILE = 3,
    OPPONENT_EXPIRED = 4,
    OPPONENT_CANCELLED = 5,
    YOU_RESIGNED = 10,
    YOU_REJECTED = 11,
    YOU_PLAYED_LAST_TILE = 12,
    YOU_EXPIRED = 13,
    YOU_CANCELLED = 14,
    PASSED_TWICE = 20,
    NO_VALID_MOVES = 21,
    SINGLE_OPPONENT_RESIGNED = 22,
};
ENUM_NAMES(MatchSummaryGameOverReason, GAME_OVER, OPPONENT_REJECTED, OPPONENT_RESIGNED,
    OPPONENT_PLAYED_LAST_TILE, OPPONENT_EXPIRED, OPPONENT_CANCELLED, YOU_RESIGNED, YOU_REJECTED,
    YOU_PLAYED_LAST_TILE, YOU_EXPIRED, YOU_CANCELLED, PASSED_TWICE, NO_VALID_MOVES, SINGLE_OPPONENT_RESIGNED)

// What the tiles left on the racks do to the scores.
enum class MatchSummaryScoreAdjustmentMode : int32_t {
    NONE = 0,
    SUBTRACT_SELF_RACK = 1,
    WINNER_GET_ALL_RACKS = 2
};
ENUM_NAMES(MatchSummaryScoreAdjustmentMode, NONE, SUBTRACT_SELF_RACK, WINNER_GET_ALL_RACKS)

enum class TournamentMatchSummaryResults : int32_t {
    UNKNOWN = 0,
    WIN_ROUND = 1,
    LOSE = 2,
    DRAW = 3,
    WIN_QUALIFIER = 4,
    WIN_TOURNAMENT = 5
};
ENUM_NAMES(TournamentMatchSummaryResults, UNKNOWN, WIN_ROUND, LOSE, DRAW, WIN_QUALIFIER, WIN_TOURNAMENT)

enum class ViewBoardStatus : int32_t {
    DISABLED = 0,  // the summary is shown
    ENABLED = 1,   // the final board is shown instead
};
ENUM_NAMES(ViewBoardStatus, DISABLED, ENABLED)

}
