#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/singleton_event.h"
#include "match/core/api/enums/turns.h"

namespace Lexaro {

// The score that the player sees has changed: by so much, or to so much.
struct GameScoreUpdatedEvent : SingletonEvent<GameScoreUpdatedEvent> {
    int Score = 0;
    bool IsAdditive = false;
};

// Asks for a celebration that no turn has brought about.
struct ShowCelebrationEvent : SingletonEvent<ShowCelebrationEvent> {
    CELEBRATION_STATES CelebrationState{};
    Action<> CelebrationEndCallback;
    int Score = 0;  // of the word that it is about
    bool IsWordHigh = false;  // on the board: the praise is to leave it in sight
};

}
