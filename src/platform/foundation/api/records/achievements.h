// Achievements and the player's progress towards them. The player's levels are achievements, too.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/enums/commodities.h"

namespace Kindrel {

struct AchievementReward : Record {
    Text CommodityKey;
    // Absent differs from zero here, so check for a value before reading it.
    std::optional<int> Quantity;
    // Value-initialised to Inventory, so a reward is for the player's own possession unless set
    // otherwise.
    CommodityItemType ItemType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Describes the goal alone; how far a player has come is added by AchievementWithProgress.
struct Achievement : Record {
    int Id = 0;
    Text Title;
    Text Description;
    // Type, Scope and TrackingMethod start as 0, which none of their enumerations names.
    // IncrementMode also starts as 0, but there it means Increment.
    AchievementType Type{};
    AchievementScope Scope{};
    AchievementTrackingMethod TrackingMethod{};
    AchievementIncrementMode IncrementMode{};
    Text Metric;
    int MetricQuantity = 0;
    bool ShowProgress = false;
    int Order = 0;
    // Daily date and sequence are separate optionals, so one can be present without the other.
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

// Repeats the fields of Achievement without deriving from it, then adds IsShowable. A Ref to it is
// therefore no Ref<Achievement>, and a field meant for both has to be added to both, here and in
// the field tables.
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
    // Wider than the int in MetricQuantity, so progress can exceed the largest possible goal
    // without overflowing. Comparing the two widens the goal.
    int64_t MetricProgress = 0;
    // Starts as Incomplete, the zero value.
    AchievementStatus Status{};
    std::optional<DateTime> ValidTo;

    // Hides the base's table, and the override returns this one even when the object is reached
    // through a Ref<Achievement>.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementManifestResponseV2 : Record {
    // Elements are held by reference to the base type, so an entry can also be an
    // AchievementWithProgress; recordType() tells which it is.
    std::vector<Ref<Achievement>> Achievements;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
