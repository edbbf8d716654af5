#include "metagame/api/records/progression.h"

#include "metagame/api/enums/progression.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

const RecordType EottNextGameResponse::record = RecordType::Of<EottNextGameResponse>("EottNextGameResponse", nullptr, {
    {1, "IsEndOfTurnTrayVisible", &EottNextGameResponse::IsEndOfTurnTrayVisible},
    {2, "CurrentActiveGameCount", &EottNextGameResponse::CurrentActiveGameCount},
    {3, "MaxActiveGamesCount", &EottNextGameResponse::MaxActiveGamesCount},
    {4, "Version", &EottNextGameResponse::Version},
    {5, "ShouldCreateNewGame", &EottNextGameResponse::ShouldCreateNewGame},
    {6, "NextGameId", &EottNextGameResponse::NextGameId},
    {7, "BotsTimeOut", &EottNextGameResponse::BotsTimeOut},
});

const RecordType LatestTermsOfServiceResponse::record = RecordType::Of<LatestTermsOfServiceResponse>("LatestTermsOfServiceResponse", nullptr, {
    {1, "Version", &LatestTermsOfServiceResponse::Version},
    {5, "Accepted", &LatestTermsOfServiceResponse::Accepted},
});

const RecordType LeagueProgressionDto::record = RecordType::Of<LeagueProgressionDto>("LeagueProgressionDto", nullptr, {
    {1, "Tier", &LeagueProgressionDto::Tier},
    {2, "Points", &LeagueProgressionDto::Points},
    {3, "EndDate", &LeagueProgressionDto::EndDate},
    {4, "PeriodEnded", &LeagueProgressionDto::PeriodEnded},
    {5, "Rank", &LeagueProgressionDto::Rank},
    {6, "StartDate", &LeagueProgressionDto::StartDate},
});

}
