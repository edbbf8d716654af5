// Blitz games: each player has so long for all of his turns, by the server's clock alone.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
struct ActionBase;
struct GameDetailDto;
}

namespace Lexaro::Server {

void AddClocks(GameDetailDto& game);  // before its start
void StartClocks(HxGameProgressManager& manager);

// Dates what a player has posted; refuses what would set a clock. Nothing happens in a game without clocks.
Ref<Error> TimeOnArrival(const GameDetailDto& game, ActionBase& action);

// Nobody watches the clocks. A game ends when one of its players asks for any game after its deadline.
void NoteDeadline(Database& database, const GameDetailDto& game);
std::vector<Ref<GameDetailDto>> OverdueGames(Call& call);
void RunOutOfTime(HxGameProgressManager& manager);

}
