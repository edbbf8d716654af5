// The tournaments of game rooms. Each room always has a standard tournament that is open to its members. Its
// leader and admins can create special ones.
//
// Computer players take the free seats one after the other. When two of them play each other, the server only
// adds to their scores from time to time. Matches with people are games on a board, against the clock.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct GameRoomDto;
}

namespace Lexaro::Server {

inline constexpr const char* TournamentKey = "TournamentId";  // in a game's metadata

// Called after each turn of a game against the clock. If the game belongs to a tournament, this updates it.
void UpdateTournament(Call& call, GameDetailDto& game);

void CountOpenTournaments(Database& database, GameRoomDto& room);
Text RoomOfTournament(Database& database, const Text& id);  // empty if there is no such tournament
bool MayListenToTournaments(const Call& call, const Text& channel);

// Developer commands. Each returns a text for the developer, or null if it can't be done.
Text OpenTestTournament(Call& call, const Text& roomId, int players);
Text FillTournament(Call& call, const Text& id, int players);
Text CancelTournament(Call& call, const Text& id);
Text EndTournamentMatches(Call& call, const Text& id, bool evenLaterOnes);

}
