// Records for leagues and leaderboards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/leagues.h"
#include "rules/board/api/enums/game_locale.h"

namespace Kindrel {

struct LineItemAdjustmentDto;
struct SitAndGoRankReward;
struct SitAndGoReward;

}

namespace Lexaro {

struct LeaderboardEntry;
struct LeagueProgressionDto;
struct PrizeRankStanding;

struct LeaderboardRequest : Record {
    LeaderboardLoadType LoadType{};
    int64_t StartRank = 0;
    int PageSize = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LeaderboardResponse : Record {
    std::vector<Ref<LeaderboardEntry>> Entries;
    std::vector<Ref<PrizeRankStanding>> Standings;
    std::vector<int> RequestedUserIds;
    Ref<SitAndGoReward> JackpotAmount;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TierWithLeaderboardRequest : LeaderboardRequest {
    int TierId = 0;
    Text RoomId;
    DateTime RoomCreateTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LeagueLeaderboardResponse : Record {
    Ref<LeaderboardResponse> Leaderboard;
    std::optional<DateTime> Start;
    std::optional<DateTime> End;
    Ref<LeagueProgressionDto> Status;
    std::optional<DateTime> LastUpdateBeforeRollover;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LeagueRolloverResponse : Record {
    Ref<LeagueLeaderboardResponse> Leaderboard;
    Ref<LeagueProgressionDto> CurrentStatus;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    Text RewardInboxId;
    int MovedFromLevel = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroLeagueTierDto : Record {
    Text Name;
    OrderedMap<Text, Text> Metadata;
    std::vector<Ref<SitAndGoRankReward>> RankRewards;
    int Promotions = 0;
    int Demotions = 0;
    int TotalPlayers = 0;
    Text VanityFrame;
    Text LeagueCardChest;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LeagueTiersManifest : Record {
    OrderedMap<int, Ref<LexaroLeagueTierDto>> Tiers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
