// Changes of players' statistics that come from playing: for one user, by how much each goes up.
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
    static bool IsQualified(const GameDetailDto& game);  // played long enough for a resignation to count
    static bool IsCancelled(const GameDetailDto& game);  // given up before that, at no cost: nobody has won
    // 0: nobody, also when it was declined or cancelled; the record names the other player then
    static int WinnerOf(const GameDetailDto& game);
};

}
