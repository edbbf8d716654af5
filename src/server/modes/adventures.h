// Adventures: how far each player has come in the one that runs, his hearts, and the games of its levels.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct ActionBase;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// The player's next level, begun. One that he has left unfinished is lost.
Ref<ResponseOf<GameDetailDto>> BeginAdventureLevel(Call& call, const LexaroGameCreateRequest& request, const Text& gameId);

// In place of WhyRefused, which it asks too.
Ref<Error> WhyRefusedInAdventure(const GameDetailDto& game, const ActionBase& action, int userId);

// After anything has happened in any game. A level that has run out costs its heart at once, and gives it back if it goes on.
void SettleAdventure(Database& database, const GameDetailDto& game);

void RefillHearts(Database& database, int userId);  // by those that have come with time

}
