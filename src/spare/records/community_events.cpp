#include "spare/records/community_events.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType IncentiveModel::record = RecordType::Of<IncentiveModel>("IncentiveModel", nullptr, {
    {1, "CommodityKey", &IncentiveModel::CommodityKey},
    {2, "CategoryKey", &IncentiveModel::CategoryKey},
    {3, "Quantity", &IncentiveModel::Quantity},
});

const RecordType PersonalGoalModel::record = RecordType::Of<PersonalGoalModel>("PersonalGoalModel", nullptr, {
    {1, "Title", &PersonalGoalModel::Title},
    {2, "ThresholdCount", &PersonalGoalModel::ThresholdCount},
    {3, "ThresholdBaseQuantity", &PersonalGoalModel::ThresholdBaseQuantity},
    {4, "ThresholdIncreaseQuantity", &PersonalGoalModel::ThresholdIncreaseQuantity},
    {5, "ThresholdRewards", &PersonalGoalModel::ThresholdRewards},
});

const RecordType CommunityTierModel::record = RecordType::Of<CommunityTierModel>("CommunityTierModel", nullptr, {
    {1, "EventCurrencyQuantity", &CommunityTierModel::EventCurrencyQuantity},
    {2, "Title", &CommunityTierModel::Title},
    {3, "ImageUrl", &CommunityTierModel::ImageUrl},
    {4, "DonationAmount", &CommunityTierModel::DonationAmount},
    {5, "Rewards", &CommunityTierModel::Rewards},
});

const RecordType CommunityGoalModel::record = RecordType::Of<CommunityGoalModel>("CommunityGoalModel", nullptr, {
    {1, "Title", &CommunityGoalModel::Title},
    {2, "Tiers", &CommunityGoalModel::Tiers},
    {3, "CompletionRewards", &CommunityGoalModel::CompletionRewards},
});

const RecordType PropertyGroupApiModel::record = RecordType::Of<PropertyGroupApiModel>("PropertyGroupApiModel", nullptr, {
    {1, "GroupId", &PropertyGroupApiModel::GroupId},
    {2, "PropertiesJson", &PropertyGroupApiModel::PropertiesJson},
});

const RecordType CommunityEventModel::record = RecordType::Of<CommunityEventModel>("CommunityEventModel", nullptr, {
    {1, "Key", &CommunityEventModel::Key},
    {2, "Name", &CommunityEventModel::Name},
    {3, "StartDate", &CommunityEventModel::StartDate},
    {4, "EndDate", &CommunityEventModel::EndDate},
    {5, "CommodityKey", &CommunityEventModel::CommodityKey},
    {6, "PlayerEventCurrency", &CommunityEventModel::PlayerEventCurrency},
    {7, "CommunityEventCurrency", &CommunityEventModel::CommunityEventCurrency},
    {8, "PersonalGoalConfig", &CommunityEventModel::PersonalGoalConfig},
    {9, "CommunityGoalConfig", &CommunityEventModel::CommunityGoalConfig},
    {10, "PropertyGroup", &CommunityEventModel::PropertyGroup},
});

const RecordType CommunityEventRewardInfoModel::record = RecordType::Of<CommunityEventRewardInfoModel>("CommunityEventRewardInfoModel", nullptr, {
    {1, "CommunityEventKey", &CommunityEventRewardInfoModel::CommunityEventKey},
    {2, "CommodityKey", &CommunityEventRewardInfoModel::CommodityKey},
    {3, "CategoryKey", &CommunityEventRewardInfoModel::CategoryKey},
    {4, "Quantity", &CommunityEventRewardInfoModel::Quantity},
});

const RecordType CommunityEventsListModel::record = RecordType::Of<CommunityEventsListModel>("CommunityEventsListModel", nullptr, {
    {1, "Events", &CommunityEventsListModel::Events},
});

}
