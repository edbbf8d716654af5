// The tournaments of game rooms. Every room always has an open standard one; its leader and admins make special ones.
// Computer players take the free seats one after the other, and play among themselves turn by turn, by the server's clock;
// people play their matches on a board, against the clock.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct GameRoomDto;
}

namespace Lexaro::Server {

inline constexpr const char* TournamentKey = "TournamentId";  // of a game's metadata

void FollowTournamentGame(Call& call, GameDetailDto& game);  // after each turn of a game against the clock

void CountOpenTournaments(Database& database, GameRoomDto& room);
Text RoomOfTournament(Database& database, const Text& id);  // none for one that does not exist
bool MayListenToTournaments(const Call& call, const Text& channel);

// For developers. Null when it can't be done.
Text OpenTestTournament(Call& call, const Text& roomId, int players);
Text FillTournament(Call& call, const Text& id, int players);
Text CancelTournament(Call& call, const Text& id);
Text EndTournamentMatches(Call& call, const Text& id, bool evenLaterOnes);

}
