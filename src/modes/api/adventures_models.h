// The adventure that the player is in: a ladder whose rungs are boards.
#pragma once
#include "framework/shell/logo_model.h"
#include "framework/shell/progress_model.h"
#include "modes/api/records/adventures.h"
#include "modes/api/tree_climb_model.h"

namespace Lexaro {

struct DynamicContentInfoModel;
struct LexaroTreeClimbAdventuresDto;

// What the end of one stage brings.
struct AdventuresRewardsItemModel : ModelBase {
    int Stage = 0;  // from 1
    int Level = 0;  // its last
    bool IsLastOne = false, Claimed = false;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    std::vector<Text> RewardKeys;  // by which they are claimed

    void SetClaimed() { Claimed = true, RaiseChange(); }
};

class AdventuresTreeClimbModel final : public TreeClimbModel {
public:
    static constexpr const char* MIN_APP_VERSION_REQUIRED_DEFAULT = "1.31.0";
    static constexpr size_t MAX_STAGE_REWARDS_COUNT = 3;

    bool IsLoaded = false;  // all else is worth nothing without it
    Ref<::Harbix::LogoModel> LogoModel;
    int CurrentRun = 0;  // from 1
    int LevelCount = 0;
    Text MinAppVersionRequired = MIN_APP_VERSION_REQUIRED_DEFAULT;
    const Ref<::Harbix::ProgressModel> ProgressModel = LevelsProgress();
    std::vector<Ref<AdventuresRewardsItemModel>> Rewards;  // stage by stage
    Ref<DynamicContentInfoModel> AlertSpotData;

    // The level to play next; past the last, that one.
    Text LevelId;
    AdventuresDifficulty Difficulty{};
    AdventuresWinningConditions CurrentWinningCondition;
    bool CurrentLevelHasPremiumSquareGenerator = false, CurrentLevelHasGoldenTile = false,
         CurrentLevelHasRandomPremiumSquare = false;

    static Ref<::Harbix::ProgressModel> LevelsProgress();
    void UpdateTreeClimbModel(const LexaroTreeClimbAdventuresDto& record);  // tells nobody
    void SetUnloaded() { IsLoaded = false, RaiseChange(); }

    bool IsActive() const { return IsLoaded && Active() && !HasExpired(); }
    bool IsExpired() const { return IsLoaded && HasExpired(); }
    bool IsUpcoming() const { return IsLoaded && !Active() && !HasExpired(); }
    bool IsComplete() const { return IsLoaded && ProgressModel->IsComplete(); }
    int CurrentLevel() const { return ProgressModel->Progress + 1; }
    ::Harbix::AssetConfig DlcConfig() const;

    Ref<AdventuresRewardsItemModel> FindCurrentReward() const;  // the next that lies ahead, or null
    Ref<HarbixRewardModel> GetRepresentativeReward() const;     // the middle one of that, or null
    int NumberOfPendingRewards() const;                         // earned and not claimed
};

// A lost level costs one.
struct AdventuresHeartsModel : ModelBase {
    int CurrentAmount = 0, MaxAmount = 0;
    DateTime NextGeneratedDateTime;  // by the server's clock
    TimeSpan RefreshInterval;

    bool IsFull() const { return CurrentAmount >= MaxAmount; }
    bool HasLives() const { return CurrentAmount > 0; }
};

}
