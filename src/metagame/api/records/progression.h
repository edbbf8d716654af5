#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/progression.h"

namespace Kindrel {

struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct RewardModel;

}

namespace Lexaro {

struct EottNextGameResponse : Record {
    bool IsEndOfTurnTrayVisible = false;
    int CurrentActiveGameCount = 0;
    int MaxActiveGamesCount = 0;
    EottNextGameVersion Version{};
    bool ShouldCreateNewGame = false;
    Text NextGameId;
    int BotsTimeOut = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CalendarPrizeDto : Record {
    Text CommodityKey;
    int Quantity = 0;
    bool IsAlwaysUnhidden = false;
    bool IsClaimed = false;
    Text AssetBundle;
    Text AssetName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyRetentionClaimResultDto : Record {
    Ref<RewardModel> Reward;
    Text RewardMessageId;

    bool WasAlreadyClaimed() const { return !Reward; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyRetentionConfigDto : Record {
    int CurrentPrizeIndex = 0;
    DateTime CalendarStartDate;
    DateTime CalendarEndDate;
    Text CalendarName;
    std::vector<Ref<CalendarPrizeDto>> Prizes;
    bool CurrentPrizeIsClaimed = false;
    TimeSpan ResetTimeOfDay;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LatestTermsOfServiceResponse : Record {
    int Version = 0;
    bool Accepted = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimLevelRequest : Record {
    int Level = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionDto : Record {
    int64_t Points = 0;
    int64_t RequiredPoints = 0;
    int Level = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimLevelResponse : Record {
    Ref<ProgressionDto> Current;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LeagueProgressionDto : Record {
    int Tier = 0;
    int64_t Points = 0;
    std::optional<DateTime> EndDate;
    bool PeriodEnded = false;
    std::optional<int64_t> Rank;
    std::optional<DateTime> StartDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionLevelDto : Record {
    int Level = 0;
    int64_t Required = 0;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionManifestDto : Record {
    OrderedMap<int, Ref<ProgressionLevelDto>> Levels;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionManifestResponse : Record {
    OrderedMap<Text, Ref<ProgressionManifestDto>> Progression;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionResponse : Record {
    OrderedMap<Text, Ref<ProgressionDto>> Progression;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
