/*
 * Lists the members of the records for arenas and leaderboards, each with a number that is unique
 * within its record. The structs in the header hold the data, and these tables are what their
 * recordType() returns.
 */
#include "modes/api/records/arena.h"

#include "modes/api/enums/leagues.h"
#include "modes/api/records/tournaments.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(LeaderboardEntry, UserId = 1, Player = 2, Rank = 3, Score = 4);
RECORD(ArenaLostPlacementDomainEvent, TierId = 1);
RECORD(LexaroSitAndGoEndEvent, UserId = 1, GameType = 2, RoomId = 3);
RECORD(SitAndGoEntryDto, RoomId = 1, EntryDate = 2, Status = 3, Rank = 4, NumEntries = 5, Score = 6, RewardsWon = 7,
    RewardInboxId = 8, CompletionDate = 9, NumPlayerEntries = 10, GameId = 11, Expiration = 12, RetryCost = 13,
    JackpotAmount = 14, LastRewardLevel = 15, OverrideRetryCost = 16);
// The numbers run from 1 to 29 without a gap, in the order in which the struct declares its
// members.
RECORD(SitAndGoTierDto, TierId = 1, TierName = 2, TierDescription = 3, EntryCommodityKey = 4, EntryCommodityQuantity = 5,
    MaxPlayers = 6, MaxDurationMinutes = 7, RankPrizes = 8, GameType = 9, RoundTimeMilliseconds = 10, RoundTurns = 11,
    LocalizedTierName = 12, BoostStorefrontOverride = 13, OvertimeStorefrontOverride = 14, Weight = 15, TotalWinners = 16,
    StartDate = 17, EndDate = 18, MinJackpot = 19, HouseTake = 20, Entry = 21, EligibilityRules = 22, StyleId = 23,
    UpdateRule = 24, FlavorCopy = 25, RewardThresholds = 26, OverrideEntryCommodityKey = 27, OverrideEntryCommodityQuantity = 28,
    VureDuvidFixedEventId = 29);
// From EntryDate to JackpotAmount, each number is 2 higher than in SitAndGoEntryDto, because
// UserId and Tier come first: Status is 3 there and 5 here. The tables can't be swapped, as 16
// means OverrideRetryCost there and JackpotAmount here.
RECORD(SitAndGoPlayerEntryDto, UserId = 1, RoomId = 2, Tier = 3, EntryDate = 4, Status = 5, Rank = 6, NumEntries = 7, Score = 8,
    RewardsWon = 9, RewardInboxId = 10, CompletionDate = 11, NumPlayerEntries = 12, GameId = 13, Expiration = 14, RetryCost = 15,
    JackpotAmount = 16);
RECORD(SitAndGoEntriesResponse, Entries = 1);
RECORD(SitAndGoTiersResponse, Tiers = 1);
RECORD(TierWithLeaderboardResponse, Tier = 1, Entries = 2, Standings = 3, JackpotAmount = 4);
RECORD(JackpotAmountIncreasedDomainEvent, UserId = 1, JackpotAmount = 2, MinJackpot = 3, TierId = 4, RoomId = 5);
RECORD(SocialLeaderBoardItem, User = 1, Score = 2);
// Items is the only member in these tables that combines its number with a flag.
RECORD(SocialLeaderBoard, Title = 1, Kpi = 2, KpiDescription = 3, DeepLink = 4, Items = 5 | SkipAbsent, ShareIconAssetBundle = 6,
    ActionText = 7);
RECORD(SocialLeaderboardResponse, Main = 1, LiveOps = 2, Start = 3, End = 4, LastRefresh = 5);

}
