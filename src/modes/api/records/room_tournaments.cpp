#include "modes/api/records/room_tournaments.h"

#include "modes/api/enums/room_tournaments.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

RECORD(CreateTournamentRequest, Name = 1, MaxPlayers = 2, PlayersPerMatch = 3, PlayerTime = 4, Locale = 5, Image = 6);
RECORD(JoinTournamentRequest, TournamentId = 1);
RECORD(LexaroTournamentConfigDto, MaxPlayers = 1, PlayerTime = 2, PlayersPerMatch = 3);
RECORD(LexaroTournamentPositionDto, UserId = 1, Score = 2);
RECORD(LexaroTournamentMatchDto, Positions = 1, IsFinished = 2, MatchIndex = 3, WinnerId = 4);
RECORD(LexaroTournamentDto, Id = 1, Name = 2, Status = 3, Config = 4, Matches = 5, Type = 6, Image = 7, EndedAt = 8);
RECORD(LexaroTournamentMatchDeltaDto, TimeStamp = 1, Matches = 2);
RECORD(LexaroTournamentMatchDomainEvent, TournamentId = 1, Delta = 2);
RECORD(LexaroTournamentUserDto, UserId = 1, Tournament = 2, CurrentGameId = 3);
RECORD(TournamentJoinResponse, Tournament = 1, GameId = 2);
RECORD(TournamentsResponse, Tournaments = 1, TotalTournaments = 2);
RECORD(TournamentUserResponse, TournamentUser = 1);

}
