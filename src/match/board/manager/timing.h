// How long the board shows things and waits for things, in seconds.
#pragma once
#include "base/routine.h"

namespace Lexaro::BoardTiming {

// For waits in which the player only watches. The server's setting "board-pace" makes them shorter or longer.
double ApplyPace(double seconds);
inline Base::Wait PacedSeconds(double seconds) {
    return Base::Seconds(ApplyPace(seconds));
}

// ---- After the player's word ----
inline constexpr double DanceInterval = 0.2, RefillDelay = 1;
constexpr double RefillTime(int newTiles) {
    return 0.4 + 0.1 * (newTiles + 1);
}
constexpr double RecallTime(int tiles) {
    return 0.15 * tiles;
}

// ---- An exchange ----
inline constexpr double SwapActionTime = 1.75, SwapOutroTime = 1, NoMovesMessageTime = 2;

// ---- The opponent's turn. LexaroTurnData::CalculateTimeDelay says how long the turn itself is shown. ----
inline constexpr double ReplayDelay = 0.5, QuickReplayTime = 1, PauseAfterReplay = 1, PauseAfterPopups = 1;
inline constexpr double PauseBetweenOpponents = 0.8;
inline constexpr double TurnMessageDelay = 1;
inline constexpr double QuickAnswerTime = 8;  // by then, a computer opponent has answered
// The board plays a sound for a turn that a popup hides. After this time, a toast follows. If there is
// another toast already, the player gets some time to read it first.
inline constexpr double TimeToHearTurn = 3, TimeToReadOtherToast = 5;

// ---- The end ----
inline constexpr double RoundOver = 2, PauseAfterLeaving = 1;

// ---- Time limits, after which the match goes on without what it was waiting for ----
inline constexpr double MenuLimit = 1, DanceLimit = 6, CelebrationLimit = 6, ZoomLimit = 2, MessageLimit = 10,
                        LoadingLimit = 10, ResultsLimit = 3;
inline constexpr double TransitionLimit = 8;

}
