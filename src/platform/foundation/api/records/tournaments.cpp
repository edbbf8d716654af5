/*
 * Assigns the serialization numbers of the tournament records. TournamentDto joins the others: it
 * holds the header, the standings and the data of the player, while TournamentCommodity serves
 * both as entry cost and as reward.
 */
#include "platform/foundation/api/records/tournaments.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

RECORD(ActiveTournamentPlayerDto, NumEntries = 1, HasFreeEntry = 2, HighScore = 3, CanUseIncentivizedVideo = 4,
    NumPaidEntries = 5);
// Numbers needn't be consecutive: 5 isn't used here, and IsHidden has 6. Don't close the gap, as
// that would change the number of IsHidden.
RECORD(TournamentCommodity, Key = 1, CategoryKey = 2, Quantity = 3, ItemType = 4, IsHidden = 6);
RECORD(TournamentHeaderDto, Id = 1, Name = 2, Description = 3, Start = 4, End = 5, LastEntry = 6, Type = 7, EntryCost = 8,
    Status = 9, IconUrl = 10, Metadata = 11, SortOrder = 12, DynamicallySharded = 13, GameModeKey = 14);
RECORD(TournamentRankStandingDto, Rewards = 1, RankMethod = 2, RankThreshold = 3, RankScore = 4);
RECORD(TournamentDto, TournamentMetadata = 1, LeaderboardId = 2, Standings = 3, PlayerData = 4, BuddiesLeaderboardId = 5);

}
