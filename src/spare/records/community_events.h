// Records for events in which all players work towards common goals. This game doesn't use them.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// Rewards are held as Ref<RewardModel> throughout this header, so the declaration is enough.
struct RewardModel;

struct IncentiveModel : Record {
    Text CommodityKey;
    Text CategoryKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Describes thresholds by a count, a base and an increase, not by a list of amounts. The rewards
// are a separate list, and nothing here ties its length to ThresholdCount.
struct PersonalGoalModel : Record {
    Text Title;
    int ThresholdCount = 0;
    int ThresholdBaseQuantity = 0;
    int ThresholdIncreaseQuantity = 0;
    std::vector<Ref<RewardModel>> ThresholdRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityTierModel : Record {
    int EventCurrencyQuantity = 0;
    Text Title;
    Text ImageUrl;
    // A double, so it can hold fractions but is subject to binary rounding: 0.1, for instance, is
    // not stored exactly. Compare it with a tolerance and not with ==.
    double DonationAmount = 0;
    std::vector<Ref<RewardModel>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Rewards exist on two levels, one list in each tier and one for completing the goal as a whole.
struct CommunityGoalModel : Record {
    Text Title;
    std::vector<Ref<CommunityTierModel>> Tiers;
    std::vector<Ref<RewardModel>> CompletionRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PropertyGroupApiModel : Record {
    int GroupId = 0;
    // Kept as a single Text; this record gives its content no structure, so a reader has to parse
    // it before using a property.
    Text PropertiesJson;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityEventModel : Record {
    Text Key;
    Text Name;
    DateTime StartDate;
    DateTime EndDate;
    Text CommodityKey;
    // Both totals are 32-bit on common platforms, so they end at 2147483647. The community total
    // sits beside the player's own in the same type.
    int PlayerEventCurrency = 0;
    int CommunityEventCurrency = 0;
    Ref<PersonalGoalModel> PersonalGoalConfig;
    Ref<CommunityGoalModel> CommunityGoalConfig;
    Ref<PropertyGroupApiModel> PropertyGroup;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityEventRewardInfoModel : Record {
    Text CommunityEventKey;
    Text CommodityKey;
    Text CategoryKey;
    // A Decimal, unlike the int Quantity of IncentiveModel, so copying it there would drop any
    // fraction.
    Decimal Quantity;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityEventsListModel : Record {
    std::vector<Ref<CommunityEventModel>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
