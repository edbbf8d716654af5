#include "modes/api/records/leagues.h"

#include "metagame/api/records/progression.h"
#include "modes/api/enums/leagues.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/tournaments.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

RECORD(LeaderboardRequest, LoadType = 1, StartRank = 2, PageSize = 3);
RECORD(LeaderboardResponse, Entries = 1, Standings = 2, RequestedUserIds = 3, JackpotAmount = 4);
RECORD(TierWithLeaderboardRequest, TierId = 101, RoomId = 102, RoomCreateTime = 103);
RECORD(LeagueLeaderboardResponse, Leaderboard = 1, Start = 2, End = 3, Status = 4, LastUpdateBeforeRollover = 5);
RECORD(LeagueRolloverResponse, Leaderboard = 1, CurrentStatus = 2, Rewards = 3, RewardInboxId = 4, MovedFromLevel = 5);
RECORD(LexaroLeagueTierDto, Name = 1, Metadata = 2, RankRewards = 3, Promotions = 4, Demotions = 5, TotalPlayers = 6,
    VanityFrame = 7, LeagueCardChest = 8);
RECORD(LeagueTiersManifest, Tiers = 1);

}
