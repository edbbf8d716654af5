// Events that change a player's statistics when a game is played. StatUpdates has the increase of each value.
#pragma once
#include "platform/foundation/api/data_event.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

struct ActionBase;

struct StatsUpdateEvent : UserDataEvent {
    OrderedMap<Text, int> StatUpdates;
};

struct TurnBasedGameStartEvent : StatsUpdateEvent {
    TurnBasedGameStartEvent(const GameDetailDto& game, int userId);
};

struct GameTurnTakenEvent : StatsUpdateEvent {
    explicit GameTurnTakenEvent(const ActionBase& action);
};

struct TurnBasedGameEndEvent : StatsUpdateEvent {
    TurnBasedGameEndEvent(const GameDetailDto& game, int userId);
    // Whether the game was played long enough for a resignation to count.
    static bool IsQualified(const GameDetailDto& game);
    // Whether a resignation that this player is thinking about can count. An opponent who is on turn may play
    // before it reaches the server.
    static bool CanResigningCount(const GameDetailDto& game, int userId);
    // Whether a player resigned before that. Then nobody wins or loses.
    static bool IsCancelled(const GameDetailDto& game);
    // Returns 0 if nobody has won. WinningPlayerId names a player even if the game was declined or cancelled.
    static int WinnerOf(const GameDetailDto& game);
};

}
