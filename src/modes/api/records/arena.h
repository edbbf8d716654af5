// Records for arenas, which records call SitAndGo, and for leaderboards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/leagues.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

// These types are declared in their own namespaces, because a declaration inside Lexaro would
// introduce a different type with the same name.
struct LineItemAdjustmentDto;
struct SitAndGoReward;

}

namespace Harbix {

struct RuleDto;

}

namespace Lexaro {

// Declarations are enough for the references below. Code that reads the members of these types
// needs their full definitions.
struct BasePlayer;
struct Prize;
struct PrizeRankStanding;
struct RewardThreshold;
struct TournamentRankPrize;

struct LeaderboardEntry : Record {
    int UserId = 0;
    Ref<BasePlayer> Player;
    // Unlike the optional Rank of an arena entry, this one can't tell a missing rank from 0.
    int64_t Rank = 0;
    int64_t Score = 0;

    // One table serves all objects of the type. Through recordType(), code that only knows a
    // Record finds the table of the actual type.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ArenaLostPlacementDomainEvent : Record {
    int TierId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// GameType is written with its full namespace because the member has the same name as its type.
struct LexaroSitAndGoEndEvent : Record {
    int UserId = 0;
    ::Lexaro::GameType GameType{};
    Text RoomId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoEntryDto : Record {
    Text RoomId;
    DateTime EntryDate;
    SitAndGoStatus Status{};
    // Empty is different from 0 here, so test it before reading the value. The same goes for
    // NumEntries and CompletionDate, while Score simply starts at 0.
    std::optional<int> Rank;
    std::optional<int> NumEntries;
    int64_t Score = 0;
    std::vector<Ref<Prize>> RewardsWon;
    Text RewardInboxId;
    std::optional<DateTime> CompletionDate;
    int NumPlayerEntries = 0;
    Text GameId;
    DateTime Expiration;
    Ref<LineItemAdjustmentDto> RetryCost;
    Ref<Prize> JackpotAmount;
    int LastRewardLevel = 0;
    Ref<LineItemAdjustmentDto> OverrideRetryCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The units of time differ: MaxDurationMinutes counts minutes and RoundTimeMilliseconds
// milliseconds, so two minutes are 2 in the one and 120000 in the other.
struct SitAndGoTierDto : Record {
    int TierId = 0;
    Text TierName;
    Text TierDescription;
    Text EntryCommodityKey;
    int EntryCommodityQuantity = 0;
    int MaxPlayers = 0;
    int MaxDurationMinutes = 0;
    std::vector<Ref<TournamentRankPrize>> RankPrizes;
    ::Lexaro::GameType GameType{};
    // This and RoundTurns are independent of each other: the record itself allows both, one or
    // neither to be set.
    std::optional<int> RoundTimeMilliseconds;
    std::optional<int> RoundTurns;
    Text LocalizedTierName;
    Text BoostStorefrontOverride;
    Text OvertimeStorefrontOverride;
    int Weight = 0;
    std::optional<int> TotalWinners;
    DateTime StartDate;
    DateTime EndDate;
    Ref<Prize> MinJackpot;
    double HouseTake = 0;
    // The entry has no reference back to its tier, so the two don't keep each other alive.
    Ref<SitAndGoEntryDto> Entry;
    std::vector<Ref<RuleDto>> EligibilityRules;
    Text StyleId;
    LeaderboardUpdateRule UpdateRule{};
    Text FlavorCopy;
    std::vector<Ref<RewardThreshold>> RewardThresholds;
    Text OverrideEntryCommodityKey;
    // 0 is also the default, so the quantity alone doesn't show whether an override was sent.
    int OverrideEntryCommodityQuantity = 0;
    Text VureDuvidFixedEventId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Repeats the members of SitAndGoEntryDto except LastRewardLevel and OverrideRetryCost, and adds
// the user and the tier. The two structs share no base but Record, so a change to one doesn't
// reach the other.
struct SitAndGoPlayerEntryDto : Record {
    int UserId = 0;
    Text RoomId;
    Ref<SitAndGoTierDto> Tier;
    DateTime EntryDate;
    SitAndGoStatus Status{};
    std::optional<int> Rank;
    std::optional<int> NumEntries;
    int64_t Score = 0;
    std::vector<Ref<Prize>> RewardsWon;
    Text RewardInboxId;
    std::optional<DateTime> CompletionDate;
    int NumPlayerEntries = 0;
    Text GameId;
    DateTime Expiration;
    Ref<LineItemAdjustmentDto> RetryCost;
    Ref<Prize> JackpotAmount;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoEntriesResponse : Record {
    std::vector<Ref<SitAndGoPlayerEntryDto>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTiersResponse : Record {
    std::vector<Ref<SitAndGoTierDto>> Tiers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TierWithLeaderboardResponse : Record {
    Ref<SitAndGoTierDto> Tier;
    std::vector<Ref<LeaderboardEntry>> Entries;
    std::vector<Ref<PrizeRankStanding>> Standings;
    // A SitAndGoReward here, but a Prize in the entries and a plain number in
    // JackpotAmountIncreasedDomainEvent, so the values can't be assigned to each other directly.
    Ref<SitAndGoReward> JackpotAmount;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct JackpotAmountIncreasedDomainEvent : Record {
    int UserId = 0;
    int JackpotAmount = 0;
    int MinJackpot = 0;
    int TierId = 0;
    Text RoomId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialLeaderBoardItem : Record {
    // Null for players who are neither among the best nor close to the caller. They only count for the ranks.
    Ref<BasePlayer> User;
    int64_t Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialLeaderBoard : Record {
    Text Title;
    Text Kpi;
    Text KpiDescription;
    Text DeepLink;
    // Items without a user still count for the ranks, so removing them from the list would move
    // the players behind them up.
    std::vector<Ref<SocialLeaderBoardItem>> Items;
    Text ShareIconAssetBundle;
    Text ActionText;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialLeaderboardResponse : Record {
    Ref<SocialLeaderBoard> Main;
    Ref<SocialLeaderBoard> LiveOps;
    DateTime Start;
    DateTime End;
    // Evaluated anew for each object: until another value is set, the response counts as refreshed
    // at the moment of its creation.
    DateTime LastRefresh = DateTime::UtcNow();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
