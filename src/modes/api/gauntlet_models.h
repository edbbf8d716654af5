// A gauntlet: levels, numbered from 1, in stages that each begin at a safe zone. Here Position is the level that the player
// is on (one past the last when he has won them all), and PreviousPosition the one on which he has seen himself last.
#pragma once
#include "framework/shell/progress_model.h"
#include "modes/api/tree_climb_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct LexaroTreeClimbGauntletDto;

struct GauntletLevelModel : ModelBase {
    int LevelNumber = 0;
    bool IsHard = false, IsSafeZone = false;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    bool RewardsClaimed = false;
    Ref<HarbixCostModel> LossAversionCost;  // of not falling back after losing it; may be missing

    Ref<HarbixRewardModel> HeaderReward() const { return Rewards.empty() ? nullptr : Rewards[0]; }
};

struct GauntletStageModel : ModelBase {
    int StageNumber = 0;
    std::vector<Ref<GauntletLevelModel>> Levels;  // never none

    int FirstLevel() const { return Levels.front()->LevelNumber; }
    int LastLevel() const { return Levels.back()->LevelNumber; }
};

class GauntletModel final : public TreeClimbModel {
public:
    using Rewards = std::vector<Ref<HarbixRewardModel>>;

    explicit GauntletModel(const LexaroTreeClimbGauntletDto& tree);

    // none when the levels make no sense: then nothing below may be asked
    std::vector<Ref<GauntletStageModel>> Stages;
    int LevelCount = 0;
    bool HasPendingLossAversion = false;  // he has lost, and not yet said whether he pays to stay
    GameLocale Locale{};
    Ref<::Harbix::ProgressModel> ProgressModel;

    void LoadLanguage(GameLocale primaryLanguage) { Locale = _dtoLocale.value_or(primaryLanguage); }
    void SetLocale(GameLocale locale) { _dtoLocale = Locale = locale; }

    // ---- Where he is; on a complete map these are the last ones ----

    Ref<GauntletStageModel> FindStageByLevelNumber(int levelNumber) const;
    Ref<GauntletLevelModel> GetLevelModel(int levelNumber) const;
    Ref<GauntletStageModel> GetCurrentStage() const { return FindStageByLevelNumber(Position); }
    Ref<GauntletLevelModel> GetCurrentLevel() const { return GetLevelModel(Position); }
    Ref<GauntletStageModel> GetPreviousStage() const;  // the last that is complete, or null
    int GetCurrentLevelNumber() const { return Position; }
    float GetGauntletCompletionPercentage() const { return ProgressModel->Percentage(); }
    int GetLevelsToNextCheckpoint() const { return GetCurrentStage()->LastLevel() - Position + 1; }
    bool IsMapComplete() const { return Position > LevelCount; }
    bool IsCurrentLevelSafeZone() const { return IsMapComplete() || GetCurrentLevel()->IsSafeZone; }
    bool HasLevelChanged() const { return PreviousPosition != Position; }

    // ---- Rewards ----

    Rewards GetCurrentStageUnclaimedRewards() const;  // a loss may still cost him these,
    Rewards GetPreviousStageUnclaimedRewards() const;  // but not these
    void ClaimPreviousStageRewards();
    Ref<HarbixRewardModel> GetLastLevelReward() const { return GetLevelModel(LevelCount)->HeaderReward(); }

    // ---- These tell nobody ----

    void SetCurrentScore(int level) override { Position = level, ProgressModel->Progress = level - 1; }
    void SetPreviousScore(int level) override {
        PreviousPosition = level, ProgressModel->ProgressAcknowledged = level - 1;
    }

private:
    void BuildStages(const LexaroTreeClimbGauntletDto& tree);
    int SafeLevels() const { return IsMapComplete() ? LevelCount : GetCurrentStage()->FirstLevel() - 1; }
    Rewards Unclaimed(int firstLevel, int lastLevel) const;

    std::optional<GameLocale> _dtoLocale;
};

}
