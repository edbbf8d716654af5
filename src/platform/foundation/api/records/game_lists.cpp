#include "platform/foundation/api/records/game_lists.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

const RecordType CustomStatistic::record = RecordType::Of<CustomStatistic>("CustomStatistic", nullptr, {
    {1, "Name", &CustomStatistic::Name},
    {2, "Value", &CustomStatistic::Value},
    {3, "AggregationMethod", &CustomStatistic::AggregationMethod},
    {4, "Condition", &CustomStatistic::Condition},
});

const RecordType EndGameRewardContext::record = RecordType::Of<EndGameRewardContext>("EndGameRewardContext", nullptr, {
    {1, "Threshold", &EndGameRewardContext::Threshold},
    {2, "WinningBonus", &EndGameRewardContext::WinningBonus},
    {3, "Multiplier", &EndGameRewardContext::Multiplier},
    {4, "CommodityKey", &EndGameRewardContext::CommodityKey},
    {5, "RewardAmount", &EndGameRewardContext::RewardAmount},
    {6, "EndGameReward", &EndGameRewardContext::EndGameReward},
    {7, "Scratchers", &EndGameRewardContext::Scratchers},
    {8, "EndGameRewardEnabled", &EndGameRewardContext::EndGameRewardEnabled},
    {10, "PvPAdditionalRewards", &EndGameRewardContext::PvPAdditionalRewards},
    {11, "MinScoreRewardThreshold", &EndGameRewardContext::MinScoreRewardThreshold},
    {12, "MaxScoreRewardThreshold", &EndGameRewardContext::MaxScoreRewardThreshold},
});

const RecordType EquipVanityItemRequest::record = RecordType::Of<EquipVanityItemRequest>("EquipVanityItemRequest", nullptr, {
    {1, "VanityItem", &EquipVanityItemRequest::VanityItem},
    {2, "CommodityKey", &EquipVanityItemRequest::CommodityKey},
    {3, "Slot", &EquipVanityItemRequest::Slot},
});

const RecordType PlayerStateBase::record = RecordType::Of<PlayerStateBase>("PlayerStateBase", nullptr, {
    {1, "UserId", &PlayerStateBase::UserId},
    {2, "Score", &PlayerStateBase::Score},
    {3, "ScoreForAward", &PlayerStateBase::ScoreForAward},
    {4, "HasHiddenGame", &PlayerStateBase::HasHiddenGame},
    {5, "LastNudgeDate", &PlayerStateBase::LastNudgeDate},
    {6, "Scores", &PlayerStateBase::Scores},
    {7, "CustomStatistics", &PlayerStateBase::CustomStatistics},
    {8, "Awards", &PlayerStateBase::Awards},
    {9, "PlayerType", &PlayerStateBase::PlayerType},
});

namespace {

int Steps(int points, int threshold) { return threshold ? points / threshold : 0; }

// One adjustment for each commodity, in the order in which they first appear.
Ref<InventoryAdjustmentDto> SumOfReached(const OrderedMap<int, Ref<InventoryAdjustmentDto>>& thresholdRewards, int points) {
    OrderedMap<Text, int> sums;
    for (auto& [threshold, reward] : thresholdRewards) {
        if (threshold > points || !reward) continue;
        for (auto& item : reward->Adjustments) sums[item->CommodityKey] += item->Quantity;
    }
    auto sum = Make<InventoryAdjustmentDto>();
    for (auto& [key, quantity] : sums) {
        auto item = Make<LineItemAdjustmentDto>();
        item->CommodityKey = key;
        item->Quantity = quantity;
        sum->Adjustments.push_back(item);
    }
    return sum;
}

}

void EndGameRewardContext::PopulateEndGameReward(int points, bool playerWon, Ref<InventoryAdjustmentDto> scratchers,
                                                 const OrderedMap<int, Ref<InventoryAdjustmentDto>>& thresholdRewards) {
    EndGameRewardEnabled = true;
    EndGameReward = 0;
    if (points >= MinScoreRewardThreshold) {
        int steps = Steps(points, Threshold);
        if (MinScoreRewardThreshold > Threshold) steps -= Steps(MinScoreRewardThreshold - 1, Threshold);
        if (MaxScoreRewardThreshold && points > *MaxScoreRewardThreshold) steps -= Steps(points - *MaxScoreRewardThreshold, Threshold);
        EndGameReward = (playerWon ? WinningBonus : 0) + RewardAmount * std::max(steps, 0) * Multiplier;
    }
    Scratchers = std::move(scratchers);
    PvPAdditionalRewards = SumOfReached(thresholdRewards, points);
}

}
