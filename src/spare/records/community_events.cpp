/*
 * Gives the community event records their descriptions. CommunityEventModel ties them together: it
 * refers to a personal goal, a community goal made of tiers, and a property group, while
 * CommunityEventsListModel holds a list of such events.
 */
#include "spare/records/community_events.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(IncentiveModel, CommodityKey = 1, CategoryKey = 2, Quantity = 3);
RECORD(PersonalGoalModel, Title = 1, ThresholdCount = 2, ThresholdBaseQuantity = 3,
    ThresholdIncreaseQuantity = 4, ThresholdRewards = 5);
RECORD(
    CommunityTierModel, EventCurrencyQuantity = 1, Title = 2, ImageUrl = 3, DonationAmount = 4, Rewards = 5);
RECORD(CommunityGoalModel, Title = 1, Tiers = 2, CompletionRewards = 3);
RECORD(PropertyGroupApiModel, GroupId = 1, PropertiesJson = 2);
RECORD(CommunityEventModel, Key = 1, Name = 2, StartDate = 3, EndDate = 4, CommodityKey = 5,
    PlayerEventCurrency = 6, CommunityEventCurrency = 7, PersonalGoalConfig = 8, CommunityGoalConfig = 9,
    PropertyGroup = 10);
// Here CommodityKey is 2 and CategoryKey is 3, against 1 and 2 in IncentiveModel.
RECORD(CommunityEventRewardInfoModel, CommunityEventKey = 1, CommodityKey = 2, CategoryKey = 3, Quantity = 4);
RECORD(CommunityEventsListModel, Events = 1);

}
