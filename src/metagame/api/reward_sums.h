// Several levels, stages or wins may each bring the same: who looks at the list sees every kind once.
#pragma once
#include "base/ordered_map.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

std::vector<Ref<HarbixRewardModel>> SumUp(const auto& lines) {  // anything with a CommodityKey and a Quantity
    OrderedMap<Text, int> sums;
    for (auto& line : lines) sums[line->CommodityKey] += line->Quantity;
    std::vector<Ref<HarbixRewardModel>> rewards;
    for (auto& [key, quantity] : sums) rewards.push_back(Make<HarbixRewardModel>(key, quantity));
    return rewards;
}

}
