/*
 * Defines the static field table, record, for each struct that the matching header declares, and
 * does no other work. A RECORD line names a struct and pairs its members with the numbers that
 * stand for them. Code that holds one of these objects reaches its table through recordType(),
 * while code that knows the type can read record directly.
 */
#include "spare/records/tournaments.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/api/records/tournaments.h"

namespace Kindrel {

RECORD(ScoreRange, Min = 1, Max = 2);
RECORD(RankRewardModel, Rewards = 1, RankThreshold = 2, RankMethod = 3, Title = 4);
RECORD(SitAndGoTierScheduleDto, Id = 1, TierId = 2, StartDate = 3, EndDate = 4, IsRepeatable = 5,
    RepeatInterval = 6);
RECORD(SitAndGoTierMetadataModel, TierId = 1, TierName = 2, TierDescription = 3, EntryCommodityKey = 4,
    EntryCommodityQuantity = 5, NumFreeEntries = 6, MaxPlayers = 7, MaxDurationMinutes = 8, TierIconUrl = 9,
    RankRewards = 10, Metadata = 11, LastEntryMinutes = 12, FinalizationStrategy = 13, RetryCosts = 14,
    Schedules = 15, MinJackpotAmount = 16, HouseTake = 17, RvEntryEnabled = 18, RvEntriesAmount = 19);
RECORD(SitAndGoTierModel, TierMetadata = 1, AverageScore = 2, NumUserEntriesToday = 3,
    NextEntryCommodityKey = 4, NextEntryCommodityQuantity = 5);
RECORD(SitAndGoListModel, ActiveTiers = 1);
RECORD(SitAndGoPlayerModel, UserId = 1, RoomId = 2, EntryDate = 3, Status = 4, Rank = 5, NumEntries = 6,
    Score = 7, RewardsWon = 8, SitAndGoTier = 9, RewardsWonRewardInboxId = 10, CompletionDate = 11,
    NumPlayerEntries = 12, RetryCost = 13, JackpotPool = 14, OverrideRetryCost = 15);
RECORD(SitAndGoPlayerEntriesModel, Entries = 1, Version = 2);
RECORD(SitAndGoRoom, RoomId = 1, CreatedDate = 2, Qualifier = 3, NumEntries = 4);
RECORD(ActiveTournamentsResponse, ActiveTournaments = 1);
RECORD(FinishedTournamentPlayerDto, Rank = 1, Score = 2, PrizesWon = 3, PrizesWonRewardInboxId = 4);
// The numbers go from 5 to 7, so a number is set by hand and is not the member's position:
// IncentivizedVideoOverrideCost is the sixth member but field 7.
RECORD(TournamentEntryRequest, TournamentId = 1, UserId = 2, GameId = 3, ExpectedEntryCommodityKey = 4,
    ExpectedEntryCost = 5, IncentivizedVideoOverrideCost = 7);
RECORD(TournamentHistoryDto, TournamentMetadata = 1, TournamentPlayer = 2);
RECORD(TournamentHistoryResponse, TournamentHistory = 1);
RECORD(TournamentInviteRequest, UserIds = 1, TournamentId = 2);
// Count is the second member but field 3; number 2 has no member here.
RECORD(TournamentsFilter, Type = 1, Count = 3);

}
