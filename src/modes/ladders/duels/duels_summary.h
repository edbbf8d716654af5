// The summary of a finished duel, which covers the board.
#pragma once
#include "modes/api/duels_service.h"

namespace Lexaro {

struct GameDetailDto;

enum class DuelsMatchSummaryStates : int32_t {
    HIDDEN = 0,
    YOU_WON = 1,
    OPPONENT_WON = 2,
    CELEBRATION = 3,
    OUTRO = 4,
    INTRO = 5,
    PROFILE_PICTURES_SLIDE = 6,
    DRAW = 7,
    YOU_RESIGNED = 8,
    OPPONENT_RESIGNED = 9,
    RAN_OUT_OF_TIME = 10,
    DISCONNECT = 11,
};
ENUM_NAMES(DuelsMatchSummaryStates, HIDDEN, YOU_WON, OPPONENT_WON, CELEBRATION, OUTRO, INTRO,
    PROFILE_PICTURES_SLIDE, DRAW, YOU_RESIGNED, OPPONENT_RESIGNED, RAN_OUT_OF_TIME, DISCONNECT)

struct DuelResult {
    MatchSummaryWinStates WinState;
    DuelsMatchSummaryStates Outcome;

    static DuelResult Of(const GameDetailDto& game, int userId);
    // Any state other than LOSE counts, so a duel with the outcome DRAW is a victory too unless
    // its WinState is LOSE. A DISCONNECT is never one, whatever WinState says. For example, a
    // WinState other than LOSE gives true with OPPONENT_RESIGNED, but false with DISCONNECT.
    bool IsVictory() const {
        return WinState != MatchSummaryWinStates::LOSE && Outcome != DuelsMatchSummaryStates::DISCONNECT;
    }
};

Ref<IModeSummary> ShowDuelsMatchSummary(const DuelsMatchSummaryModel& model, Engine::Node& parent);
void RegisterDuelsSummary();
void RegisterDuelsBoard();

}
