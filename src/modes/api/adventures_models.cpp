/*
 * Turns the server's record of an adventure into the model that the rest of the client reads.
 * UpdateTreeClimbModel() is the way in: it copies the general data, has the reward steps and the
 * alert spot built, and then fills in what belongs to the current level. The reward queries
 * compare the steps with CurrentLevel() and depend on the ascending order in which StepsOf()
 * leaves them.
 */
#include "modes/api/adventures_models.h"

#include "framework/shell/shared_views.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/log.h"

namespace Lexaro {

namespace {

using Steps = std::vector<Ref<AdventuresRewardsItemModel>>;

// Puts the rarest kinds first. If the third reward is a chest but the second isn't, the two change places.
void SortRewards(std::vector<Ref<HarbixRewardModel>>& rewards) {
    std::ranges::stable_sort(rewards, std::greater(), [](auto& reward) { return reward->RewardType(); });
    // The second place matters because GetRepresentativeReward() shows that reward. A chest in
    // third place behind two other rewards thus becomes the one that stands for the step.
    if (rewards.size() > 2 && rewards[2]->IsChest() && !rewards[1]->IsChest()) {
        std::swap(rewards[1], rewards[2]);
    }
}

// Makes one step of all rewards for the same level. The last step is at the goal.
Steps StepsOf(std::vector<Ref<TreeClimbFixedRewardDto>> fixedRewards, int goal) {
    // The list is a copy, so erasing and sorting don't touch the record. Null entries must go
    // before the sort, which reads their scores.
    std::erase(fixedRewards, nullptr);
    if (fixedRewards.empty()) {
        Log::Error("Empty fixed rewards in Adventures TreeClimb");
        return {};
    }
    std::ranges::stable_sort(fixedRewards, {}, [](auto& entry) { return entry->Score; });
    Steps steps;
    for (auto& entry : fixedRewards) {
        // Thanks to the sort, a higher score means a new step and an equal one joins the last
        // step. Scores 5, 5 and 10 with a goal of 12 make two steps, at levels 5 and 12.
        if (steps.empty() || entry->Score > steps.back()->Level) {
            auto& step = *steps.emplace_back(Make<AdventuresRewardsItemModel>());
            // The new step is already in the list, so stages count from 1.
            step.Stage = int(steps.size());
            step.Level = entry->Score;
            step.Claimed = entry->Claimed;
        }
        auto& step = *steps.back();
        // Can't drop below zero, since no step ever takes more than its free places. With 2 places
        // left, an entry with 3 rewards adds its first 2.
        const size_t freePlaces = AdventuresTreeClimbModel::MAX_STAGE_REWARDS_COUNT - step.Rewards.size();
        if (entry->Rewards.empty() || freePlaces == 0) continue;
        for (auto& line : entry->Rewards | std::views::take(freePlaces)) {
            step.Rewards.push_back(Make<HarbixRewardModel>(line->CommodityKey, line->Quantity));
        }
        // Only entries that have added a reward to the step are claimed with it.
        step.RewardKeys.push_back(entry->Key);
    }
    // Waits until the loop is over, because the loop compares scores with the level of the last
    // step. There is at least one step here, as an empty list has returned above.
    steps.back()->Level = goal;
    steps.back()->IsLastOne = true;
    // Sorting follows the merging, so the order spans all entries of a step. Which rewards fit
    // into the step was decided before, by the order in the record.
    for (auto& step : steps) SortRewards(step->Rewards);
    return steps;
}

Ref<DynamicContentInfoModel> AlertSpotOf(const LexaroTreeClimbAdventuresDto& record) {
    // The result is never null. Without a style it merely has no asset of its own.
    auto spot = Make<DynamicContentInfoModel>();
    if (auto& alertSpot = record.AlertSpot) {
        if (!alertSpot->StyleId.Empty()) {
            spot->AssetConfig = Make<AssetConfig>("AlertSpot", alertSpot->StyleId);
        }
        spot->FeatureId = alertSpot->DynamicContentId;
    }
    spot->NewBadgeCategory = "adventures_lobby_alert_spot";
    // With the adventure's key as id, the badge of one adventure is told apart from that of the
    // next.
    spot->NewBadgeId = record.Key;
    spot->AnalyticsModel = {.ScreenId = "LOBBY_ADVENTURES",
        .ScreenName = "LOBBY_ADVENTURES",
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = "adventures",
        .ScreenSubcategory = "lobby",
        .InteractionType = UIInteractionType::Tap,
        .InteractionObject = "information_button",
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = "adventures_alert_spot",
        .FlowOrder = 1};
    return spot;
}

}

Ref<ProgressModel> AdventuresTreeClimbModel::CreateLevelProgress() {
    auto progress = Make<::Harbix::ProgressModel>();
    progress->ProgressbarTextKey = "EVENTS_LOBBY_ADVENTURES_PROGRESSBAR"_text;
    return progress;
}

void AdventuresTreeClimbModel::UpdateTreeClimbModel(const LexaroTreeClimbAdventuresDto& record) {
    IsLoaded = true;
    Hydrate(record);
    EntryCost = record.EntryCost
        ? Make<HarbixCostModel>(record.EntryCost->CommodityKey, record.EntryCost->Quantity)
        : nullptr;
    ProgressModel->Progress = record.CurrentScore;
    ProgressModel->ProgressGoal = record.Goal;
    LevelCount = int(record.Levels.size());
    MinAppVersionRequired = record.MinAppVersionRequired.OrIfEmpty(MIN_APP_VERSION_REQUIRED_DEFAULT);
    // The record counts finished runs from 0, while the model counts from 1: 0 becomes run 1.
    CurrentRun = record.CurrentRun + 1;
    Rewards = StepsOf(record.FixedRewards, record.Goal);
    AlertSpotData = AlertSpotOf(record);

    // Positions count from 0, so with 10 levels the last valid one is 9. At 10 there is no level,
    // and the fields below keep their earlier values, while everything above is already updated.
    auto level = Position >= 0 && Position < LevelCount ? record.Levels[size_t(Position)] : nullptr;
    if (!level) return;
    LevelId = level->LevelId;
    Difficulty = level->Difficulty;
    // Missing conditions are replaced by empty ones, so those of the previous level don't linger.
    auto conditions = level->WinningConditions ? level->WinningConditions
                                               : Make<LexaroTreeClimbAdventureWinningConditionsDto>();
    CurrentWinningCondition.MovementsCount = conditions->MovementsCount;
    CurrentWinningCondition.ScoreGoal = conditions->ScoreGoal;
    CurrentWinningCondition.FinishLine = conditions->FinishLine;
    auto& board = level->Board;
    // A level without board data has none of the special squares.
    CurrentLevelHasPremiumSquareGenerator = board && !board->MultiplierGenerators.empty();
    CurrentLevelHasGoldenTile = board && !board->GoldenTileSquares.empty();
    CurrentLevelHasRandomPremiumSquare = board && !board->ChangingMultipliers.empty();
}

AssetConfig AdventuresTreeClimbModel::DlcConfig() const {
    return AssetConfig.IsValid()
        ? AssetConfig
        : ::Harbix::AssetConfig("AdventuresDefaultDLCData", "globals/adventures/data.ab");
}

Ref<AdventuresRewardsItemModel> AdventuresTreeClimbModel::FindCurrentReward() const {
    // Finds the next step not yet passed. With steps at 5, 10 and 20, level 5 gives the first and
    // level 6 the second. Beyond the last step the result is null.
    auto step = std::ranges::find_if(Rewards, [this](auto& step) { return step->Level >= CurrentLevel(); });
    return step == Rewards.end() ? nullptr : *step;
}

Ref<HarbixRewardModel> AdventuresTreeClimbModel::GetRepresentativeReward() const {
    auto step = FindCurrentReward();
    if (!step || step->Rewards.empty()) return nullptr;
    // The second reward if there is one, which SortRewards() prepares for; otherwise the only one.
    return step->Rewards[step->Rewards.size() > 1 ? 1 : 0];
}

int AdventuresTreeClimbModel::NumberOfPendingRewards() const {
    int pending = 0;
    for (auto& step : Rewards) {
        // Strictly less, so a step at level 5 is pending from level 6 on and never overlaps with
        // FindCurrentReward(). Rewards are counted, not steps: at level 11, a claimed step at 5
        // and an unclaimed one at 10 with 3 rewards give 3.
        if (IsLoaded && !step->Claimed && step->Level < CurrentLevel()) pending += int(step->Rewards.size());
    }
    return pending;
}

}
