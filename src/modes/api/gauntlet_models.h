// The models of a gauntlet. Its levels are numbered from 1 and form stages. Each stage begins at a safe zone.
// Position is the level that the player has reached, or LevelCount + 1 after the last one. PreviousPosition
// is the position that the player has last seen on the map.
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
    Ref<HarbixCostModel> LossAversionCost;  // price for keeping the progress after a loss; may be null

    Ref<HarbixRewardModel> HeaderReward() const { return Rewards.empty() ? nullptr : Rewards[0]; }
};

struct GauntletStageModel : ModelBase {
    int StageNumber = 0;
    std::vector<Ref<GauntletLevelModel>> Levels;  // never empty

    int FirstLevel() const { return Levels.front()->LevelNumber; }
    int LastLevel() const { return Levels.back()->LevelNumber; }
};

class GauntletModel final : public TreeClimbModel {
public:
    using Rewards = std::vector<Ref<HarbixRewardModel>>;

    explicit GauntletModel(const LexaroTreeClimbGauntletDto& tree);

    // Empty if the server has sent invalid levels. Such a model must not be used.
    std::vector<Ref<GauntletStageModel>> Stages;
    int LevelCount = 0;
    // The player has lost a level, but hasn't decided yet whether to pay for keeping the progress.
    bool HasPendingLossAversion = false;
    GameLocale Locale{};
    Ref<::Harbix::ProgressModel> ProgressModel;

    void LoadLanguage(GameLocale primaryLanguage) { Locale = _dtoLocale.value_or(primaryLanguage); }
    void SetLocale(GameLocale locale) {
        Locale = locale;
        _dtoLocale = locale;
    }

    // ---- The player's position. On a complete map, the last stage and level count as the current ones. ----

    Ref<GauntletStageModel> FindStageByLevelNumber(int levelNumber) const;
    Ref<GauntletLevelModel> GetLevelModel(int levelNumber) const;
    Ref<GauntletStageModel> GetCurrentStage() const { return FindStageByLevelNumber(Position); }
    Ref<GauntletLevelModel> GetCurrentLevel() const { return GetLevelModel(Position); }
    Ref<GauntletStageModel> GetPreviousStage() const;  // the last completed stage, or null
    int GetCurrentLevelNumber() const { return Position; }
    float GetGauntletCompletionPercentage() const { return ProgressModel->Percentage(); }
    int GetLevelsToNextCheckpoint() const { return GetCurrentStage()->LastLevel() - Position + 1; }
    bool IsMapComplete() const { return Position > LevelCount; }
    bool IsCurrentLevelSafeZone() const { return IsMapComplete() || GetCurrentLevel()->IsSafeZone; }
    bool HasLevelChanged() const { return PreviousPosition != Position; }

    // ---- Rewards ----

    // Rewards of the current stage, which the player can still lose.
    Rewards GetCurrentStageUnclaimedRewards() const;
    // Rewards of all completed stages. The player can't lose them any more.
    Rewards GetPreviousStageUnclaimedRewards() const;
    void ClaimPreviousStageRewards();
    Ref<HarbixRewardModel> GetLastLevelReward() const { return GetLevelModel(LevelCount)->HeaderReward(); }

    // ---- These don't call RaiseChange ----

    void SetCurrentScore(int level) override {
        Position = level;
        ProgressModel->Progress = level - 1;
    }
    void SetPreviousScore(int level) override {
        PreviousPosition = level;
        ProgressModel->ProgressAcknowledged = level - 1;
    }

private:
    void BuildStages(const LexaroTreeClimbGauntletDto& tree);
    // The number of levels that the player keeps after a loss.
    int SafeLevelCount() const { return IsMapComplete() ? LevelCount : GetCurrentStage()->FirstLevel() - 1; }
    Rewards UnclaimedRewards(int firstLevel, int lastLevel) const;

    std::optional<GameLocale> _dtoLocale;  // empty: the player's language is used
};

}
