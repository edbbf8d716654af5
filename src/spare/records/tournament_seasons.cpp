#include "spare/records/tournament_seasons.h"

#include "platform/foundation/api/records/inventory.h"
#include "spare/records/tournaments.h"

namespace Kindrel {

const RecordType TournamentSeasonCommunityDto::record = RecordType::Of<TournamentSeasonCommunityDto>("TournamentSeasonCommunityDto", nullptr, {
    {1, "TotalMatchesPlayed", &TournamentSeasonCommunityDto::TotalMatchesPlayed},
});

const RecordType TournamentSeasonInfoDto::record = RecordType::Of<TournamentSeasonInfoDto>("TournamentSeasonInfoDto", nullptr, {
    {1, "Name", &TournamentSeasonInfoDto::Name},
    {2, "Subtitle", &TournamentSeasonInfoDto::Subtitle},
    {3, "SeasonKey", &TournamentSeasonInfoDto::SeasonKey},
    {4, "StartDate", &TournamentSeasonInfoDto::StartDate},
    {5, "EndDate", &TournamentSeasonInfoDto::EndDate},
    {6, "TrackedCommodityKey", &TournamentSeasonInfoDto::TrackedCommodityKey},
    {7, "RankRewards", &TournamentSeasonInfoDto::RankRewards},
});

const RecordType TournamentSeasonPlayerDto::record = RecordType::Of<TournamentSeasonPlayerDto>("TournamentSeasonPlayerDto", nullptr, {
    {1, "TotalEntries", &TournamentSeasonPlayerDto::TotalEntries},
    {2, "TotalRewards", &TournamentSeasonPlayerDto::TotalRewards},
    {3, "AverageScore", &TournamentSeasonPlayerDto::AverageScore},
    {4, "Rank", &TournamentSeasonPlayerDto::Rank},
});

const RecordType TournamentSeasonDto::record = RecordType::Of<TournamentSeasonDto>("TournamentSeasonDto", nullptr, {
    {1, "Season", &TournamentSeasonDto::Season},
    {2, "Player", &TournamentSeasonDto::Player},
    {3, "Community", &TournamentSeasonDto::Community},
});

const RecordType TournamentSeasonsResponse::record = RecordType::Of<TournamentSeasonsResponse>("TournamentSeasonsResponse", nullptr, {
    {1, "ActiveSeasons", &TournamentSeasonsResponse::ActiveSeasons},
});

}
