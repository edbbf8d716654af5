// How long the board shows things and waits for things, in seconds.
#pragma once
#include "base/routine.h"

namespace Lexaro::BoardTiming {

// For waits in which the player only watches. The server's setting "board-pace" makes them shorter or longer.
double Paced(double seconds);
inline Base::Wait Dwell(double seconds) {
    return Base::Seconds(Paced(seconds));
}

// ---- After the player's word ----
inline constexpr double DancesApart = 0.2, BeforeRefill = 1;
constexpr double Refill(int newTiles) {
    return 0.4 + 0.1 * (newTiles + 1);
}
constexpr double Recall(int tiles) {
    return 0.15 * tiles;
}

// ---- An exchange ----
inline constexpr double SwapAction = 1.75, SwapOutro = 1, NoMoves = 2;

// ---- The opponent's turn. LexaroTurnData::CalculateTimeDelay says how long the turn itself is shown. ----
inline constexpr double BeforeReplay = 0.5, TilesLanding = 1, AfterReplay = 1, AfterPopups = 1;
inline constexpr double NextOpponent = 0.8;
inline constexpr double TurnMessage = 1;
inline constexpr double QuickAnswer = 8;  // by then, a computer opponent has answered

// ---- The end ----
inline constexpr double RoundOver = 2, AfterLeaving = 1;

// ---- Time limits, after which the match goes on without what it was waiting for ----
inline constexpr double MenuLimit = 1, DanceLimit = 6, CelebrationLimit = 6, ZoomLimit = 2, MessageLimit = 10,
                        LoadingLimit = 10, ResultsLimit = 3;
inline constexpr double TransitionLimit = 8;

}
