#include "modes/api/records/room_tournaments.h"

#include "modes/api/enums/room_tournaments.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

const RecordType CreateTournamentRequest::record = RecordType::Of<CreateTournamentRequest>("CreateTournamentRequest", nullptr, {
    {1, "Name", &CreateTournamentRequest::Name},
    {2, "MaxPlayers", &CreateTournamentRequest::MaxPlayers},
    {3, "PlayersPerMatch", &CreateTournamentRequest::PlayersPerMatch},
    {4, "PlayerTime", &CreateTournamentRequest::PlayerTime},
    {5, "Locale", &CreateTournamentRequest::Locale},
    {6, "Image", &CreateTournamentRequest::Image},
});

const RecordType JoinTournamentRequest::record = RecordType::Of<JoinTournamentRequest>("JoinTournamentRequest", nullptr, {
    {1, "TournamentId", &JoinTournamentRequest::TournamentId},
});

const RecordType LexaroTournamentConfigDto::record = RecordType::Of<LexaroTournamentConfigDto>("LexaroTournamentConfigDto", nullptr, {
    {1, "MaxPlayers", &LexaroTournamentConfigDto::MaxPlayers},
    {2, "PlayerTime", &LexaroTournamentConfigDto::PlayerTime},
    {3, "PlayersPerMatch", &LexaroTournamentConfigDto::PlayersPerMatch},
});

const RecordType LexaroTournamentPositionDto::record = RecordType::Of<LexaroTournamentPositionDto>("LexaroTournamentPositionDto", nullptr, {
    {1, "UserId", &LexaroTournamentPositionDto::UserId},
    {2, "Score", &LexaroTournamentPositionDto::Score},
});

const RecordType LexaroTournamentMatchDto::record = RecordType::Of<LexaroTournamentMatchDto>("LexaroTournamentMatchDto", nullptr, {
    {1, "Positions", &LexaroTournamentMatchDto::Positions},
    {2, "IsFinished", &LexaroTournamentMatchDto::IsFinished},
    {3, "MatchIndex", &LexaroTournamentMatchDto::MatchIndex},
    {4, "WinnerId", &LexaroTournamentMatchDto::WinnerId},
});

const RecordType LexaroTournamentDto::record = RecordType::Of<LexaroTournamentDto>("LexaroTournamentDto", nullptr, {
    {1, "Id", &LexaroTournamentDto::Id},
    {2, "Name", &LexaroTournamentDto::Name},
    {3, "Status", &LexaroTournamentDto::Status},
    {4, "Config", &LexaroTournamentDto::Config},
    {5, "Matches", &LexaroTournamentDto::Matches},
    {6, "Type", &LexaroTournamentDto::Type},
    {7, "Image", &LexaroTournamentDto::Image},
    {8, "EndedAt", &LexaroTournamentDto::EndedAt},
});

const RecordType LexaroTournamentMatchDeltaDto::record = RecordType::Of<LexaroTournamentMatchDeltaDto>("LexaroTournamentMatchDeltaDto", nullptr, {
    {1, "TimeStamp", &LexaroTournamentMatchDeltaDto::TimeStamp},
    {2, "Matches", &LexaroTournamentMatchDeltaDto::Matches},
});

const RecordType LexaroTournamentMatchDomainEvent::record = RecordType::Of<LexaroTournamentMatchDomainEvent>("LexaroTournamentMatchDomainEvent", nullptr, {
    {1, "TournamentId", &LexaroTournamentMatchDomainEvent::TournamentId},
    {2, "Delta", &LexaroTournamentMatchDomainEvent::Delta},
});

const RecordType LexaroTournamentUserDto::record = RecordType::Of<LexaroTournamentUserDto>("LexaroTournamentUserDto", nullptr, {
    {1, "UserId", &LexaroTournamentUserDto::UserId},
    {2, "Tournament", &LexaroTournamentUserDto::Tournament},
    {3, "CurrentGameId", &LexaroTournamentUserDto::CurrentGameId},
});

const RecordType TournamentJoinResponse::record = RecordType::Of<TournamentJoinResponse>("TournamentJoinResponse", nullptr, {
    {1, "Tournament", &TournamentJoinResponse::Tournament},
    {2, "GameId", &TournamentJoinResponse::GameId},
});

const RecordType TournamentsResponse::record = RecordType::Of<TournamentsResponse>("TournamentsResponse", nullptr, {
    {1, "Tournaments", &TournamentsResponse::Tournaments},
    {2, "TotalTournaments", &TournamentsResponse::TotalTournaments},
});

const RecordType TournamentUserResponse::record = RecordType::Of<TournamentUserResponse>("TournamentUserResponse", nullptr, {
    {1, "TournamentUser", &TournamentUserResponse::TournamentUser},
});

}

namespace Lexaro::LexaroTournaments {

}
