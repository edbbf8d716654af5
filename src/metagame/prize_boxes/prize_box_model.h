// One box, or a handful of loose rewards, as it is shown.
#pragma once
#include "metagame/api/commodity_model.h"

namespace Lexaro {

enum class PrizeBoxTiers : int32_t { Tier_0 = 0, TIER_1 = 1, TIER_2 = 2, TIER_3 = 3 };
ENUM_NAMES(PrizeBoxTiers, Tier_0, TIER_1, TIER_2, TIER_3)

enum class PrizeBoxItemTiers : int32_t { NONE = 0, TIER_1 = 1, TIER_2 = 2, TIER_3 = 3 };  // the higher, the rarer
ENUM_NAMES(PrizeBoxItemTiers, NONE, TIER_1, TIER_2, TIER_3)

struct PrizeBoxRewardModel {
    Ref<HarbixRewardModel> RewardModel;
    PrizeBoxItemTiers RewardTier{};
};

struct PrizeBoxModel : Object {
    Text CommodityKey;  // none for loose rewards
    PrizeBoxTiers Tier{};
    Text Archive;  // of the chest's pictures
    std::vector<PrizeBoxRewardModel> Rewards;

    void Add(const Text& commodityKey, int quantity, PrizeBoxItemTiers tier = {});  // currencies add up
    void SortRewards();                                                             // the largest first, the rarest last
};

}
