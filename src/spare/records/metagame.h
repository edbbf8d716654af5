// Records of metagame/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "metagame/api/enums/dynamic_content.h"
#include "metagame/api/records/achievements.h"
#include "metagame/api/records/cards.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "spare/records/commodities.h"

namespace Kindrel {
// These belong to this namespace. Declaring them inside the one below would create new, unrelated
// types with the same names.
struct EquippedVanityItems;
struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct RewardInboxEntryDto;
struct RewardModel;
}

namespace Lexaro {

struct CardItemDto;

struct AchievementResponse : Record {
    // Starts as an empty-constructed collection, so a newly built response can be read without a
    // null check on this field or the next one.
    Ref<AchievementCollection> Achievements = Make<AchievementCollection>();
    Ref<AchievementCollection> DailyAchievements = Make<AchievementCollection>();
    // A list of collections, unlike the two single ones above, and empty until filled.
    std::vector<Ref<AchievementCollection>> SeasonalAchievements;
    OrderedMap<int, DateTime> CompletedAchievements;
    int XP = 0;
    // Starts at 1 while XP starts at 0, so a new record describes the first level and not level 0.
    int Level = 1;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LevelAchievementDto : Record {
    int Id = 0;
    int Level = 0;
    int MetricQuantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LevelAchievementManifestResponse : Record {
    std::vector<Ref<LevelAchievementDto>> Achievements;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardItemsManifestResponse : Record {
    std::vector<Ref<CardItemDto>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds no data, only a distinct type. The base class must be fully defined at this point, so a
// forward declaration would not do.
struct CardPlayerAlbumResponse : CollectionsPlayerAlbumResponse {
    // Hides any member of this name in the base. Without this and the override, recordType() would
    // report whatever the base reports.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScalingCost : Record {
    int ScalingCheckpoint = 0;
    int Cost = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityScalingCost : Record {
    Text Key;
    int InitialCost = 0;
    // Held apart from InitialCost, and nothing here sorts the entries. Look an entry up by its
    // ScalingCheckpoint, not by its position.
    std::vector<Ref<ScalingCost>> CostVariations;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentFilter : Record {
    TournamentType Type{};
    // An empty value means no count was given, which a plain int could not tell from 0.
    std::optional<int> Count;
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedeemCollectionRequest : Record {
    Text CommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedeemCollectionResponse : Record {
    Text CommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TurfPositionInfo : Record {
    // An int and not a bool, so it can hold more than two states. Don't reduce it to true or false
    // when copying.
    int Rotated = 0;
    int XPos = 0;
    int YPos = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HomeTurfItem : Record {
    Text CommodityKey;
    bool IsEquipped = false;
    int64_t Charge = 0;
    // Expires and CoolDown are empty when no time applies, so test each before comparing it with a
    // clock.
    std::optional<DateTime> Expires;
    std::optional<DateTime> CoolDown;
    Ref<TurfPositionInfo> PositionInfo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CalendarPrizeDto : Record {
    Text CommodityKey;
    int Quantity = 0;
    bool IsAlwaysUnhidden = false;
    // Stored per prize, separately from CurrentPrizeIsClaimed in DailyRetentionConfigDto. Nothing
    // in these records keeps the two in step.
    bool IsClaimed = false;
    Text AssetBundle;
    Text AssetName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyRetentionClaimResultDto : Record {
    Ref<RewardModel> Reward;
    Text RewardMessageId;

    // Judges by Reward alone: null gives true, any object gives false. RewardMessageId is not
    // consulted, so code that builds a result for a fresh claim must set Reward even if it has a
    // message id.
    bool WasAlreadyClaimed() const { return !Reward; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyRetentionConfigDto : Record {
    // Starts at 0 even though Prizes starts empty, so check it against the size of Prizes before
    // using it as an index.
    int CurrentPrizeIndex = 0;
    DateTime CalendarStartDate;
    DateTime CalendarEndDate;
    Text CalendarName;
    std::vector<Ref<CalendarPrizeDto>> Prizes;
    bool CurrentPrizeIsClaimed = false;
    // A span of time and not a date, so it has to be combined with a day before it can be compared
    // with the calendar dates.
    TimeSpan ResetTimeOfDay;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimLevelRequest : Record {
    int Level = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionDto : Record {
    // Points and RequiredPoints are 64-bit while Level is a plain int. Storing the points in an
    // int could lose their upper bits.
    int64_t Points = 0;
    int64_t RequiredPoints = 0;
    int Level = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimLevelResponse : Record {
    // Current and Inventory are separate references; check each one before use instead of
    // inferring one from the other.
    Ref<ProgressionDto> Current;
    Ref<InventoryTransactionResponse> Inventory;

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
    // The map key and the Level inside each entry are stored separately, so whoever fills the map
    // has to keep them equal.
    OrderedMap<int, Ref<ProgressionLevelDto>> Levels;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProgressionManifestResponse : Record {
    OrderedMap<Text, Ref<ProgressionManifestDto>> Progression;
    // The response has a version of its own besides the Version in each ProgressionManifestDto.
    // Compare like with like when checking for a change.
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Uses text keys of the same type as ProgressionManifestResponse, but the values hold current
// points, not level definitions.
struct ProgressionResponse : Record {
    OrderedMap<Text, Ref<ProgressionDto>> Progression;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InboxTokenGrantedEvent : Record {
    std::vector<Text> RewardInboxIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Wraps a single text, so the value is not limited to a fixed set as an enum would be; expect
// values you don't know.
struct LexaroRewardInboxItemType : Record {
    Text InternalValue;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AddMultipleRewardInboxRequest : Record {
    std::vector<Ref<RewardInboxEntryDto>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EquipVanityItemsRequest : Record {
    Text VanityFrame;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetVanityItemsResponse : Record {
    // A user without an entry is simply missing from the map, so look the id up before using the
    // result.
    OrderedMap<int, Ref<EquippedVanityItems>> VanityItemsByUserId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Harbix {

struct FeatureRequest : Record {
    std::vector<int> FeatureIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ServerDynamicDTO : Record {
    Text TemplateId;
    // The braces set the enum to its zero value. Without them a new record would hold an
    // indeterminate one.
    DynamicContainerType Type{};
    int FeatureId = 0;
    Text StoreFrontId;
    int Priority = 0;
    Text AssetBundle;
    Text AssetName;
    std::vector<Ref<ServerDynamicComponentDTO>> ServerComponents;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FeatureResponse : Record {
    // Keyed by int, and each ServerDynamicDTO also carries its own int FeatureId. As with the
    // progression levels, nothing here checks that key and field agree.
    OrderedMap<int, Ref<ServerDynamicDTO>> Features;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LocalTriggerResponse : Record {
    std::vector<Ref<LocalTriggerDTO>> Triggers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
