#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/users.h"
#include "wire/api/enums/tournament_seasons.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

struct SitAndGoReward : Record {
    Text CommodityKey;
    int Quantity = 0;
    Text CategoryKey;
    Text CommodityCategoryKey;
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoRankReward : Record {
    std::vector<Ref<SitAndGoReward>> Rewards;
    int RankThreshold = 0;
    LeaderboardRankMethod RankMethod{};
    double JackpotShare = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierScheduleDto : Record {
    int Id = 0;
    int TierId = 0;
    DateTime StartDate;
    std::optional<DateTime> EndDate;
    bool IsRepeatable = false;
    ::Kindrel::RepeatInterval RepeatInterval{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierMetadataModel : Record {
    int TierId = 0;
    Text TierName;
    Text TierDescription;
    Text EntryCommodityKey;
    int EntryCommodityQuantity = 0;
    int NumFreeEntries = 0;
    int MaxPlayers = 0;
    int MaxDurationMinutes = 0;
    Text TierIconUrl;
    std::vector<Ref<SitAndGoRankReward>> RankRewards;
    OrderedMap<Text, Text> Metadata;
    int LastEntryMinutes = 0;
    SitAndGoFinalizeStrategy FinalizationStrategy{};
    std::vector<Ref<LineItemAdjustmentDto>> RetryCosts;
    std::vector<Ref<SitAndGoTierScheduleDto>> Schedules;
    int MinJackpotAmount = 0;
    double HouseTake = 0;
    bool RvEntryEnabled = false;
    int RvEntriesAmount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierModel : Record {
    Ref<SitAndGoTierMetadataModel> TierMetadata;
    int64_t AverageScore = 0;
    int NumUserEntriesToday = 0;
    Text NextEntryCommodityKey;
    int NextEntryCommodityQuantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoListModel : Record {
    std::vector<Ref<SitAndGoTierModel>> ActiveTiers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoPlayerModel : Record {
    int UserId = 0;
    Text RoomId;
    DateTime EntryDate;
    SitAndGoStatus Status{};
    std::optional<int> Rank;
    std::optional<int> NumEntries;
    int64_t Score = 0;
    std::vector<Ref<SitAndGoReward>> RewardsWon;
    Ref<SitAndGoTierMetadataModel> SitAndGoTier;
    Text RewardsWonRewardInboxId;
    std::optional<DateTime> CompletionDate;
    int NumPlayerEntries = 0;
    Ref<LineItemAdjustmentDto> RetryCost;
    Ref<SitAndGoReward> JackpotPool;
    Ref<LineItemAdjustmentDto> OverrideRetryCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoPlayerEntriesModel : Record {
    std::vector<Ref<SitAndGoPlayerModel>> Entries;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoRoom : Record {
    Text RoomId;
    DateTime CreatedDate;
    Text Qualifier;
    int NumEntries = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
