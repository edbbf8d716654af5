// What the lobby of adventures shows. It lags behind the server: levels that were won are counted up one by one.
#pragma once
#include "framework/mvvm/observable.h"
#include "modes/api/adventures_models.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// The levels that lead to one step of rewards.
struct AdventuresStageModel : ModelBase {
    Ref<AdventuresRewardsItemModel> Step;
    int StageCount = 0;
    const Ref<::Harbix::ProgressModel> ProgressModel = AdventuresTreeClimbModel::LevelsProgress();
    bool IsShown = false;  // one at a time

    // Those that are done but not claimed, and then the one of the present level.
    static std::vector<Ref<AdventuresStageModel>> ListOf(const AdventuresTreeClimbModel& adventure);

    int StageFirstLevel() const { return ProgressModel->InitialProgress + 1; }
    int StageLastLevel() const { return Step->Level; }
    int CurrentLevel() const { return ProgressModel->Progress + 1; }
    bool IsCurrentStateLevel(int level) const {
        return StageFirstLevel() <= level && level <= StageLastLevel();
    }
    bool ShouldBeUpdated(int level) const {
        return StageFirstLevel() <= level && level <= StageLastLevel() + 1;
    }
    bool HasUnclaimedRewards() const {
        return !Step->Claimed && !Step->RewardKeys.empty() && StageLastLevel() < CurrentLevel();
    }

    void UpdateLevel(int level);
    void SetShown(bool shown) { IsShown = shown, RaiseChange(); }
};

struct AdventuresLevelModel : ModelBase {
    int Level = 0;
    AdventuresDifficulty DifficultyLevel{};
    bool Ready = false;  // nothing more is to be counted: it can be played
    ObservableEvent LevelUpdate;
};

enum class AdventuresLobbyState : int32_t {
    INVALID = 0,
    TREECLIMB_ACTIVE = 1,
    NO_TREECLIMB = 2,
    TREECLIMB_INCOMING = 3,
    RUN_COMPLETE = 5
};

struct AdventuresLobbyModel : ModelBase {
    static constexpr int Unplaced = std::numeric_limits<int>::max();

    int Level = Unplaced;
    const Ref<AdventuresLevelModel> LevelDisplay = Make<AdventuresLevelModel>();
    std::vector<Ref<AdventuresStageModel>> Stages;
    AdventuresLobbyState LobbyState = AdventuresLobbyState::NO_TREECLIMB;
};

}
