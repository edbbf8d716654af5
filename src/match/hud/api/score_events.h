// Events about the score and the celebrations that the player sees in a match.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/singleton_event.h"
#include "match/core/api/enums/turns.h"

namespace Lexaro {

// The score that the player sees has changed.
struct GameScoreUpdatedEvent : SingletonEvent<GameScoreUpdatedEvent> {
    int Score = 0;  // the new score or, if IsAdditive is set, the points added to it
    bool IsAdditive = false;
};

// Asks for a celebration other than the one at the end of each turn.
struct ShowCelebrationEvent : SingletonEvent<ShowCelebrationEvent> {
    CELEBRATION_STATES CelebrationState{};
    Action<> CelebrationEndCallback;
    int Score = 0;  // of the celebrated word
    bool IsWordHigh = false;  // the word lies in the board's upper half, where the effect must not cover it
};

}
