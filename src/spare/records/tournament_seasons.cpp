/*
 * Defines the record descriptions for tournament seasons, from the response down through each
 * season to its info, player and community parts.
 */
#include "spare/records/tournament_seasons.h"

#include "platform/foundation/api/records/inventory.h"
#include "spare/records/tournaments.h"

namespace Kindrel {

RECORD(TournamentSeasonCommunityDto, TotalMatchesPlayed = 1);
RECORD(TournamentSeasonInfoDto, Name = 1, Subtitle = 2, SeasonKey = 3, StartDate = 4, EndDate = 5,
    TrackedCommodityKey = 6, RankRewards = 7);
RECORD(TournamentSeasonPlayerDto, TotalEntries = 1, TotalRewards = 2, AverageScore = 3, Rank = 4);
RECORD(TournamentSeasonDto, Season = 1, Player = 2, Community = 3);
RECORD(TournamentSeasonsResponse, ActiveSeasons = 1);

}
