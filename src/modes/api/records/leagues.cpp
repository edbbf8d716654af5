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

const RecordType LeaderboardRequest::record = RecordType::Of<LeaderboardRequest>("LeaderboardRequest", nullptr, {
    {1, "LoadType", &LeaderboardRequest::LoadType},
    {2, "StartRank", &LeaderboardRequest::StartRank},
    {3, "PageSize", &LeaderboardRequest::PageSize},
});

const RecordType LeaderboardResponse::record = RecordType::Of<LeaderboardResponse>("LeaderboardResponse", nullptr, {
    {1, "Entries", &LeaderboardResponse::Entries},
    {2, "Standings", &LeaderboardResponse::Standings},
    {3, "RequestedUserIds", &LeaderboardResponse::RequestedUserIds},
    {4, "JackpotAmount", &LeaderboardResponse::JackpotAmount},
});

const RecordType TierWithLeaderboardRequest::record = RecordType::Of<TierWithLeaderboardRequest>("TierWithLeaderboardRequest", &LeaderboardRequest::record, {
    {101, "TierId", &TierWithLeaderboardRequest::TierId},
    {102, "RoomId", &TierWithLeaderboardRequest::RoomId},
    {103, "RoomCreateTime", &TierWithLeaderboardRequest::RoomCreateTime},
});

const RecordType LeagueLeaderboardResponse::record = RecordType::Of<LeagueLeaderboardResponse>("LeagueLeaderboardResponse", nullptr, {
    {1, "Leaderboard", &LeagueLeaderboardResponse::Leaderboard},
    {2, "Start", &LeagueLeaderboardResponse::Start},
    {3, "End", &LeagueLeaderboardResponse::End},
    {4, "Status", &LeagueLeaderboardResponse::Status},
    {5, "LastUpdateBeforeRollover", &LeagueLeaderboardResponse::LastUpdateBeforeRollover},
});

const RecordType LeagueRolloverResponse::record = RecordType::Of<LeagueRolloverResponse>("LeagueRolloverResponse", nullptr, {
    {1, "Leaderboard", &LeagueRolloverResponse::Leaderboard},
    {2, "CurrentStatus", &LeagueRolloverResponse::CurrentStatus},
    {3, "Rewards", &LeagueRolloverResponse::Rewards},
    {4, "RewardInboxId", &LeagueRolloverResponse::RewardInboxId},
    {5, "MovedFromLevel", &LeagueRolloverResponse::MovedFromLevel},
});

const RecordType LexaroLeagueTierDto::record = RecordType::Of<LexaroLeagueTierDto>("LexaroLeagueTierDto", nullptr, {
    {1, "Name", &LexaroLeagueTierDto::Name},
    {2, "Metadata", &LexaroLeagueTierDto::Metadata},
    {3, "RankRewards", &LexaroLeagueTierDto::RankRewards},
    {4, "Promotions", &LexaroLeagueTierDto::Promotions},
    {5, "Demotions", &LexaroLeagueTierDto::Demotions},
    {6, "TotalPlayers", &LexaroLeagueTierDto::TotalPlayers},
    {7, "VanityFrame", &LexaroLeagueTierDto::VanityFrame},
    {8, "LeagueCardChest", &LexaroLeagueTierDto::LeagueCardChest},
});

const RecordType LeagueTiersManifest::record = RecordType::Of<LeagueTiersManifest>("LeagueTiersManifest", nullptr, {
    {1, "Tiers", &LeagueTiersManifest::Tiers},
});

}
