// What becomes of the player's games, through DomainEvents.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

struct GameCreateEvent : SingletonEvent<GameCreateEvent> {
    Ref<LexaroGameCreateRequest> Request;
    Ref<GameDetailDto> Game;
};

enum class MovesFate { TAKEN, REFUSED, LOST };  // lost: the server broke down at them again and again

// The server has decided about all that was played in the game.
struct GamePostedEvent : SingletonEvent<GamePostedEvent> {
    Text GameId;
    bool DisconnectedGame = false;  // it had to wait for the network
    MovesFate Fate = MovesFate::TAKEN;
};

struct GamesUpdatedEvent : SingletonEvent<GamesUpdatedEvent> {
    std::vector<Text> GameIds;
    std::vector<Ref<GameDetailDto>> GameDtos;
    std::vector<int> Opponents;  // real ones, each once
};
struct GameRemovedEvent : SingletonEvent<GameRemovedEvent> {
    Text GameId;
};
// The player has seen the result of a game.
struct GameCompletedDomainEvent : SingletonEvent<GameCompletedDomainEvent> {
    int SelfId = 0, OpponentId = 0;
};
// the server has been asked; it may have failed
struct GamesListUpdatedEvent : SingletonEvent<GamesListUpdatedEvent> {};
struct GameCacheUpdatedEvent : SingletonEvent<GameCacheUpdatedEvent> {};
// the server has sent a game that was not listed
struct EventCardClearEvent : SingletonEvent<EventCardClearEvent> {};

}
