/*
 * Turns scores into extra points and daily points. When a game ends, ThresholdRewardsModule
 * returns an empty reward action for the first real player. When that action comes back through
 * ProcessAction, it is filled in and the one for the next player is returned, until none is left.
 * The amounts come from the actions recorded so far. DailyPointsModule instead answers a completed
 * turn with a single action.
 */
#include "rules/modes/score_rewards.h"

#include "rules/board/api/constants/user_ids.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

// ---- Stars ----

int ScoreWithoutStars(const GameDetailDto& game) {
    int score = 0;
    for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
        if (!action.Is<ThresholdRewardAction>()) score += action->Score();
    }
    return score;
}

void ThresholdRewardsModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    _rewards = GetParcelOrFail<ThresholdRewardsDataParcel>(parcels);
}

Ref<ActionBase> ThresholdRewardsModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    auto reward = action.As<ThresholdRewardAction>();
    if (HasFlag(flags, Flags::Simulate) || (!reward && !action.Is<GameOverAction>())) return nullptr;
    if (reward) CalculateReward(*reward);

    auto nextPlayer = _rules->Players.begin();
    if (reward) {
        nextPlayer =
            std::ranges::find(_rules->Players, reward->UserId, [](auto& player) { return player->UserId; });
        // If the player isn't found, the chain ends here, as an iterator must not step past the
        // end.
        if (nextPlayer != _rules->Players.end()) ++nextPlayer;
    }
    nextPlayer = std::find_if(nextPlayer, _rules->Players.end(),
        [](auto& player) { return Constants::UserConstants::IsRealUser(player->UserId); });
    if (nextPlayer == _rules->Players.end()) return nullptr;
    auto nextReward = Make<ThresholdRewardAction>();
    nextReward->UserId = (*nextPlayer)->UserId;
    nextReward->TurnDate = action->TurnDate;
    return nextReward;
}

void ThresholdRewardsModule::CalculateReward(ThresholdRewardAction& action) const {
    int totalScore = 0, earlierLevel = 0, earlierBonus = 0;
    for (auto& other : _rules->Actions) {
        if (other->UserId != action.UserId) continue;
        if (auto reward = other.As<ThresholdRewardAction>()) {
            earlierLevel = std::max(earlierLevel, reward->RewardLevel);
            earlierBonus += reward->ScoreBonus;
        } else {
            totalScore += other->Score();
        }
    }
    int level = 0;
    for (auto& threshold : _rewards->ScoreThresholds) {
        // The highest level reached counts, so the thresholds can be in any order. With none
        // reached, the level is 0.
        if (threshold->Score <= totalScore) level = std::max(level, threshold->RewardLevel);
    }
    int bonus = 0;
    for (auto& reward : RewardsFor(level, earlierLevel)) {
        if (reward->Type == RewardType::ScoreMultiplier) {
            // The score itself is already counted, so a multiplier of 1.5 adds half of it: 250 for
            // 501 points, rounded down. Multipliers below 1 add nothing rather than taking points
            // away.
            bonus += int(std::floor(std::max(reward->Amount - 1, 0.f) * float(totalScore)));
        }
        if (reward->Type == RewardType::ScoreBonus) bonus += int(reward->Amount);
    }
    // A game may end more than once, so only the difference from earlier bonuses is granted. If
    // 320 was granted before and the rewards now add up to 250, ScoreBonus is -70.
    action.ScoreBonus = bonus - earlierBonus;
    action.RewardLevel = level;
}

// A reward replaces those of the same type from lower levels, unless it is marked as IsFallthrough.
// Commodities are left out if an earlier end of the same game has already granted them.
std::vector<Ref<ThresholdReward>> ThresholdRewardsModule::RewardsFor(int level, int earlierLevel) const {
    // A copy, so that sorting doesn't reorder the parcel. The loop below relies on the order when
    // it stops at the first level that is too high.
    auto thresholds = _rewards->RewardThresholds;
    std::ranges::stable_sort(thresholds, {}, [](auto& threshold) { return threshold->RewardLevel; });
    std::vector<Ref<ThresholdReward>> rewards;
    for (auto& threshold : thresholds) {
        if (threshold->RewardLevel > level) break;
        for (auto& reward : threshold->Rewards) {
            if (!reward->IsFallthrough) {
                // This also removes rewards that were marked IsFallthrough themselves, and those
                // of the same type from the same level.
                std::erase_if(rewards, [&](auto& other) { return other->Type == reward->Type; });
            }
            if (reward->Type != RewardType::CommodityGranted || threshold->RewardLevel > earlierLevel) {
                rewards.push_back(reward);
            }
        }
    }
    return rewards;
}

// ---- Daily points ----

void DailyPointsModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _points = GetParcel<DailyPointsDataParcel>(parcels);
}

Ref<ActionBase> DailyPointsModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    const bool hasDailyPoints = _points && _points->ScoreScalar >= 0.0001;
    if (HasFlag(flags, Flags::Simulate) || !hasDailyPoints || !action.Is<CompleteTurnActionBase>()) {
        return nullptr;
    }
    auto earned = Make<DailyPointsEarnedAction>();
    earned->UserId = action->UserId;
    earned->TurnDate = action->TurnDate;
    // The cast drops the fraction, so 11 points with a scalar of 0.5 earn 5.
    earned->DailyPointsEarned = int(_points->ScoreScalar * float(action->Score()));
    return earned;
}

}
