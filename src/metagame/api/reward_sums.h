// Adds up rewards of the same kind. A list of what several levels, stages or wins bring then contains each
// commodity only once.
#pragma once
#include "base/ordered_map.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

// `lines` contains pointers to anything with a CommodityKey and a Quantity.
std::vector<Ref<HarbixRewardModel>> SumUpRewards(const auto& lines) {
    OrderedMap<Text, int> sums;
    for (auto& line : lines) sums[line->CommodityKey] += line->Quantity;
    std::vector<Ref<HarbixRewardModel>> rewards;
    for (auto& [key, quantity] : sums) rewards.push_back(Make<HarbixRewardModel>(key, quantity));
    return rewards;
}

}
