// The requests about the tournaments of game rooms.
#pragma once
#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/api/endpoint.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, TournamentsResponse> ListRoomTournaments{Get, "game_room/{}/tournament"};
inline constexpr Endpoint<CreateTournamentRequest, TournamentsResponse> CreateTournament{
    Post, "game_room/{}/tournament"};
inline constexpr Endpoint<void, TournamentUserResponse> GetTournament{Get, "tournament/tournament-user/{}"};
inline constexpr Endpoint<JoinTournamentRequest, TournamentJoinResponse> JoinTournament{
    Post, "tournament/tournament/join"};
inline constexpr Endpoint<> EnterTournamentChat{Post, "tournament/chat/{}"};

}
