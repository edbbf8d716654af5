/*
 * Turns the server's record of a gauntlet into stages and levels, and answers questions about
 * positions and rewards. The constructor checks both ends of the level list before it builds
 * anything. Later lookups by level number go through FindStageByLevelNumber, and the reward lists
 * split the levels at SafeLevelCount into those that are secured and those still at risk.
 */
#include "modes/api/gauntlet_models.h"

#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/log.h"

namespace Lexaro {

static Ref<HarbixCostModel> CostOf(const Ref<LineItemAdjustmentDto>& line) {
    return line ? Make<HarbixCostModel>(line->CommodityKey, line->Quantity) : nullptr;
}

GauntletModel::GauntletModel(const LexaroTreeClimbGauntletDto& tree)
    : TreeClimbModel(tree, CostOf(tree.EntryCost)),
      HasPendingLossAversion(tree.HasPendingLossAversion),
      ProgressModel(Make<::Harbix::ProgressModel>(tree.CurrentScore, tree.Goal, tree.AcknowledgedScore)),
      _dtoLocale(tree.Locale) {
    ProgressModel->ProgressbarTextKey = "EVENTS_LOBBY_GAUNTLET_PROGRESSBAR"_text;
    // The record counts from 0 and positions from 1, so a CurrentLevel of 0 becomes Position 1.
    Position = tree.CurrentLevel + 1;
    PreviousPosition = tree.AcknowledgedScore + 1;
    auto& levels = tree.LevelDefinitions;
    // The test for an empty list must come first, because front() and back() are undefined without
    // elements. After a failed check, Stages stays empty and LevelCount stays 0.
    if (levels.empty()) {
        Log::Error("Empty level definitions in Gauntlet dto");
    } else if (!levels.front()->IsSafeZone) {
        Log::Error("First level in Gauntlet must be a safe zone, wrong first level will be ignored");
    } else if (levels.back()->IsSafeZone) {
        Log::Error("Last level in Gauntlet can't be a safe zone, the safe zone is implicitly AFTER");
    } else {
        BuildStages(tree);
    }
}

void GauntletModel::BuildStages(const LexaroTreeClimbGauntletDto& tree) {
    for (auto& definition : tree.LevelDefinitions) {
        // A safe zone opens a stage and is also its first level. As the first definition is a safe
        // zone, Stages.back() below exists from the start. Five levels with safe zones at 1 and 4
        // give the stages 1–3 and 4–5.
        if (definition->IsSafeZone) {
            Stages.push_back(Make<GauntletStageModel>());
            Stages.back()->StageNumber = int(Stages.size());
        }
        auto& level = *Stages.back()->Levels.emplace_back(Make<GauntletLevelModel>());
        ++LevelCount;
        level.LevelNumber = LevelCount;
        level.IsHard = definition->IsHardLevel;
        level.IsSafeZone = definition->IsSafeZone;
        level.LossAversionCost = CostOf(definition->LossAversionCost);
        // Rewards are matched by level number, not by their place in the list. A level without a
        // match keeps an empty list and counts as unclaimed.
        auto fixed =
            std::ranges::find(tree.FixedRewards, LevelCount, [](auto& reward) { return reward->Score; });
        if (fixed != tree.FixedRewards.end()) {
            level.Rewards = HarbixRewardModel::CreateRewards((*fixed)->Rewards);
            level.RewardsClaimed = (*fixed)->Claimed;
        }
    }
}

// A number after the last level leads to the last stage.
Ref<GauntletStageModel> GauntletModel::FindStageByLevelNumber(int levelNumber) const {
    return *std::find_if(
        Stages.begin(), Stages.end() - 1, [&](auto& stage) { return levelNumber <= stage->LastLevel(); });
}

Ref<GauntletLevelModel> GauntletModel::GetLevelModel(int levelNumber) const {
    auto stage = FindStageByLevelNumber(levelNumber);
    // Clamping keeps the index inside the stage. With stages 1–3 and 4–5, number 6 leads to the
    // last stage, is clamped to 5 and gives index 1.
    return stage->Levels[size_t(std::clamp(levelNumber, 1, LevelCount) - stage->FirstLevel())];
}

Ref<GauntletStageModel> GauntletModel::GetPreviousStage() const {
    return SafeLevelCount() > 0 ? FindStageByLevelNumber(SafeLevelCount()) : nullptr;
}

GauntletModel::Rewards GauntletModel::UnclaimedRewards(int firstLevel, int lastLevel) const {
    Rewards rewards;
    // Both ends are included. Without the limit, GetLevelModel would clamp larger numbers and add
    // the last level's rewards repeatedly.
    for (int number = firstLevel; number <= std::min(lastLevel, LevelCount); ++number) {
        if (auto level = GetLevelModel(number); !level->RewardsClaimed) {
            rewards.insert(rewards.end(), level->Rewards.begin(), level->Rewards.end());
        }
    }
    return rewards;
}

GauntletModel::Rewards GauntletModel::GetCurrentStageUnclaimedRewards() const {
    // The level at Position isn't won yet, so the range ends before it. On a complete map the
    // range is empty, since everything is secured.
    return UnclaimedRewards(SafeLevelCount() + 1, Position - 1);
}
GauntletModel::Rewards GauntletModel::GetPreviousStageUnclaimedRewards() const {
    return UnclaimedRewards(1, SafeLevelCount());
}

void GauntletModel::ClaimPreviousStageRewards() {
    // Fetch the previous stages' unclaimed rewards before this call, because afterwards that list
    // is empty.
    for (int number = 1; number <= SafeLevelCount(); ++number) GetLevelModel(number)->RewardsClaimed = true;
}

}
