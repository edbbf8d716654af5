/*
 * Defines the field tables for end-of-game rewards and player state, and calculates the rewards.
 * PopulateEndGameReward counts the score steps between a minimum and a maximum, then sums the
 * extra rewards by commodity. Threshold, bonus, multiplier and limits must be set in the context
 * beforehand, because the method only reads them.
 */
#include "platform/foundation/api/records/game_lists.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

RECORD(CustomStatistic, Name = 1, Value = 2, AggregationMethod = 3, Condition = 4);
RECORD(EndGameRewardContext, Threshold = 1, WinningBonus = 2, Multiplier = 3, CommodityKey = 4, RewardAmount = 5,
    EndGameReward = 6, Scratchers = 7, EndGameRewardEnabled = 8, PvPAdditionalRewards = 10, MinScoreRewardThreshold = 11,
    MaxScoreRewardThreshold = 12);
RECORD(EquipVanityItemRequest, VanityItem = 1, CommodityKey = 2, Slot = 3);
RECORD(PlayerStateBase, UserId = 1, Score = 2, ScoreForAward = 3, HasHiddenGame = 4, LastNudgeDate = 5, Scores = 6,
    CustomStatistics = 7, Awards = 8, PlayerType = 9);

namespace {

// Division drops the remainder: 250 points with a threshold of 100 give 2 steps. A threshold of 0
// gives 0 steps and avoids dividing by zero.
int ReachedSteps(int points, int threshold) { return threshold ? points / threshold : 0; }

// One adjustment for each commodity, in the order in which they first appear.
Ref<InventoryAdjustmentDto> SumOfReachedRewards(const OrderedMap<int, Ref<InventoryAdjustmentDto>>& thresholdRewards, int points) {
    OrderedMap<Text, int> sums;
    for (auto& [threshold, reward] : thresholdRewards) {
        // Reaching a threshold exactly is enough. Skipping instead of stopping means that the
        // thresholds needn't be sorted.
        if (threshold > points || !reward) continue;
        // Quantities of one commodity add up: 5 at threshold 100 and 10 at 200 give 15 for 200
        // points.
        for (auto& item : reward->Adjustments) sums[item->CommodityKey] += item->Quantity;
    }
    // A new object, so the configured rewards stay unchanged. If none is reached, the result is
    // empty but not null.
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
    // Points below the minimum leave this at 0, even for the winner.
    EndGameReward = 0;
    if (points >= MinScoreRewardThreshold) {
        // Steps below the minimum and above the maximum don't count.
        int steps = ReachedSteps(points, Threshold);
        // The -1 keeps the step at the minimum itself. With threshold 100, minimum 300 and 1000
        // points, 299 / 100 = 2 steps go, and 10 become 8.
        if (MinScoreRewardThreshold > Threshold) steps -= ReachedSteps(MinScoreRewardThreshold - 1, Threshold);
        // With a maximum of 800, the 200 points above it take off 2 more steps, which leaves 6.
        if (MaxScoreRewardThreshold && points > *MaxScoreRewardThreshold) steps -= ReachedSteps(points - *MaxScoreRewardThreshold, Threshold);
        // The bonus isn't multiplied. With 6 steps, amount 10, multiplier 2 and bonus 50, the
        // winner gets 50 + 120 = 170 and others 120.
        EndGameReward = (playerWon ? WinningBonus : 0) + RewardAmount * std::max(steps, 0) * Multiplier;
    }
    Scratchers = std::move(scratchers);
    // Uses the full points, regardless of the minimum and maximum above, so these rewards can be
    // given even when EndGameReward is 0.
    PvPAdditionalRewards = SumOfReachedRewards(thresholdRewards, points);
}

}
