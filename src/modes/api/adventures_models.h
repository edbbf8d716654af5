// The models of the player's adventure, which is a series of levels, and of the player's hearts.
#pragma once
#include "framework/shell/logo_model.h"
#include "framework/shell/progress_model.h"
#include "modes/api/records/adventures.h"
#include "modes/api/tree_climb_model.h"

namespace Lexaro {

struct DynamicContentInfoModel;
struct LexaroTreeClimbAdventuresDto;

// The rewards for a stage. A stage is a group of levels.
struct AdventuresRewardsItemModel : ModelBase {
    int Stage = 0;  // from 1
    int Level = 0;  // the last level of the stage
    bool IsLastOne = false, Claimed = false;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    std::vector<Text> RewardKeys;  // the server's keys, for claiming the rewards

    void SetClaimed() {
        Claimed = true;
        RaiseChange();
    }
};

class AdventuresTreeClimbModel final : public TreeClimbModel {
public:
    static constexpr const char* MIN_APP_VERSION_REQUIRED_DEFAULT = "1.31.0";
    static constexpr size_t MAX_STAGE_REWARDS_COUNT = 3;

    bool IsLoaded = false;  // while false, the other members may be outdated
    Ref<::Harbix::LogoModel> LogoModel;
    int CurrentRun = 0;  // from 1
    int LevelCount = 0;
    Text MinAppVersionRequired = MIN_APP_VERSION_REQUIRED_DEFAULT;
    const Ref<::Harbix::ProgressModel> ProgressModel = CreateLevelProgress();
    std::vector<Ref<AdventuresRewardsItemModel>> Rewards;  // one element for each stage
    Ref<DynamicContentInfoModel> AlertSpotData;

    // The next level to play. After the last level, these members keep their values.
    Text LevelId;
    AdventuresDifficulty Difficulty{};
    AdventuresWinningConditions CurrentWinningCondition;
    bool CurrentLevelHasPremiumSquareGenerator = false, CurrentLevelHasGoldenTile = false,
         CurrentLevelHasRandomPremiumSquare = false;

    static Ref<::Harbix::ProgressModel> CreateLevelProgress();
    void UpdateTreeClimbModel(const LexaroTreeClimbAdventuresDto& record);  // doesn't raise a change
    void SetUnloaded() {
        IsLoaded = false;
        RaiseChange();
    }

    bool IsActive() const { return IsLoaded && Active() && !HasExpired(); }
    bool IsExpired() const { return IsLoaded && HasExpired(); }
    bool IsUpcoming() const { return IsLoaded && !Active() && !HasExpired(); }
    bool IsComplete() const { return IsLoaded && ProgressModel->IsComplete(); }
    int CurrentLevel() const { return ProgressModel->Progress + 1; }
    ::Harbix::AssetConfig DlcConfig() const;

    Ref<AdventuresRewardsItemModel> FindCurrentReward() const;  // of the current stage, or null
    Ref<HarbixRewardModel> GetRepresentativeReward() const;     // one of these rewards, or null
    int NumberOfPendingRewards() const;                         // earned, but not claimed yet
};

// The player's hearts. A lost level costs one.
struct AdventuresHeartsModel : ModelBase {
    int CurrentAmount = 0, MaxAmount = 0;
    DateTime NextGeneratedDateTime;  // by the server's clock
    TimeSpan RefreshInterval;

    bool IsFull() const { return CurrentAmount >= MaxAmount; }
    bool HasLives() const { return CurrentAmount > 0; }
};

}
