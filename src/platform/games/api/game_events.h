// Domain events about the player's games.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

struct GameCreateEvent : SingletonEvent<GameCreateEvent> {
    Ref<LexaroGameCreateRequest> Request;
    Ref<GameDetailDto> Game;
};

// What has become of moves. LOST: the server has failed again and again while it handled them.
enum class MovesFate { TAKEN, REFUSED, LOST };

// The server has accepted or refused all moves that the player had made in a game.
struct GamePostedEvent : SingletonEvent<GamePostedEvent> {
    Text GameId;
    bool DisconnectedGame = false;  // whether moves had to wait for the network
    MovesFate Fate = MovesFate::TAKEN;
};

// The list has newer records of these games.
struct GamesUpdatedEvent : SingletonEvent<GamesUpdatedEvent> {
    std::vector<Text> GameIds;
    std::vector<Ref<GameDetailDto>> GameDtos;
    std::vector<int> Opponents;  // each user id only once
};
struct GameRemovedEvent : SingletonEvent<GameRemovedEvent> {
    Text GameId;
};
// The player has seen the result of a game.
struct GameCompletedDomainEvent : SingletonEvent<GameCompletedDomainEvent> {
    int SelfId = 0, OpponentId = 0;
};
// The server was asked for the list of games. The request may have failed.
struct GamesListUpdatedEvent : SingletonEvent<GamesListUpdatedEvent> {};
// The list of games was saved after a change.
struct GameCacheUpdatedEvent : SingletonEvent<GameCacheUpdatedEvent> {};
// A game was added to the list, or the summary of a match is shown.
struct EventCardClearEvent : SingletonEvent<EventCardClearEvent> {};

}
