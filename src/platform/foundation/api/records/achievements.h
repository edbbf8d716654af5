#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/enums/commodities.h"

namespace Kindrel {

struct GrantedLineItemAdjustmentDto;
struct LineItemAdjustmentDto;

struct AchievementReward : Record {
    Text CommodityKey;
    std::optional<int> Quantity;
    CommodityItemType ItemType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Achievement : Record {
    int Id = 0;
    Text Title;
    Text Description;
    AchievementType Type{};
    AchievementScope Scope{};
    AchievementTrackingMethod TrackingMethod{};
    AchievementIncrementMode IncrementMode{};
    Text Metric;
    int MetricQuantity = 0;
    bool ShowProgress = false;
    int Order = 0;
    std::optional<DateTime> DailyAchievementDate;
    std::optional<int> DailyAchievementSequence;
    std::vector<Ref<AchievementReward>> AchievementRewards;
    Text Metadata;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;
    int TimeStamp = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementCompleteRequest : Record {
    std::vector<int> Ids;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementDto : Record {
    int Id = 0;
    Text Title;
    Text Description;
    AchievementType Type{};
    AchievementScope Scope{};
    AchievementTrackingMethod TrackingMethod{};
    AchievementIncrementMode IncrementMode{};
    Text Metric;
    int MetricQuantity = 0;
    bool ShowProgress = false;
    int Order = 0;
    std::optional<DateTime> DailyAchievementDate;
    std::optional<int> DailyAchievementSequence;
    std::vector<Ref<AchievementReward>> AchievementRewards;
    Text Metadata;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;
    int TimeStamp = 0;
    bool IsShowable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementWithProgress : Achievement {
    int64_t MetricProgress = 0;
    AchievementStatus Status{};
    std::optional<DateTime> ValidTo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserAchievementsV4Dto : Record {
    int UserId = 0;
    int Stars = 0;
    OrderedMap<int, int> Progress;
    OrderedMap<AchievementType, int> Pass;
    OrderedMap<int, DateTime> Complete;
    int Version = 0;
    int StarsInInventory = 0;
    int TotalStarsPossible = 0;
    int MetaAchievementProgressPercentage = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyAchievementReward : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementGetResponse : Record {
    OrderedMap<AchievementScope, OrderedMap<AchievementType, std::vector<Ref<AchievementWithProgress>>>> Achievements;
    Ref<UserAchievementsV4Dto> UserAchievements;
    Ref<::Kindrel::DailyAchievementReward> DailyAchievementReward;
    bool UserReceivedDailyAchievementReward = false;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> RewardsReceived;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> DailyRewardsReceived;
    std::vector<Ref<LineItemAdjustmentDto>> DailyAchievementRewards;
    bool CompletedAllDailyAchievements = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementManifestResponse : Record {
    std::vector<Ref<Achievement>> Achievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementManifestResponseV2 : Record {
    std::vector<Ref<Achievement>> Achievements;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementProgressDto : Record {
    int Id = 0;
    int64_t MetricProgress = 0;
    AchievementStatus Status{};
    std::optional<DateTime> ValidTo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementProgressResponse : Record {
    OrderedMap<int, Ref<AchievementProgressDto>> Progress;
    Ref<UserAchievementsV4Dto> UserAchievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementsProgressEvent : Record {
    using ServerEventData = AchievementsProgressEvent;
    OrderedMap<int, int> NewProgress;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementsReadyToCompleteEvent : Record {
    using ServerEventData = AchievementsReadyToCompleteEvent;
    std::vector<int> AchievementIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementUpdateRequest : Record {
    OrderedMap<int, int> Progress;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
