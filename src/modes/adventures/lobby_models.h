// The models of the adventures' lobby. They are behind the server while the lobby counts up the levels that
// the player has won, one by one.
#pragma once
#include "framework/mvvm/observable.h"
#include "modes/api/adventures_models.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// A stage: the levels up to the next rewards.
struct AdventuresStageModel : ModelBase {
    Ref<AdventuresRewardsItemModel> Step;
    int StageCount = 0;
    const Ref<::Harbix::ProgressModel> ProgressModel = AdventuresTreeClimbModel::CreateLevelProgress();
    bool IsShown = false;  // true for one stage at a time

    // Returns the stages whose rewards are still to be claimed, and then the stage of the current level.
    static std::vector<Ref<AdventuresStageModel>> StagesOf(const AdventuresTreeClimbModel& adventure);

    int StageFirstLevel() const { return ProgressModel->InitialProgress + 1; }
    int StageLastLevel() const { return Step->Level; }
    int CurrentLevel() const { return ProgressModel->Progress + 1; }
    bool IsCurrentStateLevel(int level) const {
        return StageFirstLevel() <= level && level <= StageLastLevel();
    }
    // Also true for the level after the last one, with which the stage is complete.
    bool ShouldBeUpdated(int level) const {
        return StageFirstLevel() <= level && level <= StageLastLevel() + 1;
    }
    bool HasUnclaimedRewards() const {
        return !Step->Claimed && !Step->RewardKeys.empty() && StageLastLevel() < CurrentLevel();
    }

    void UpdateLevel(int level);
    void SetShown(bool isShown) {
        IsShown = isShown;
        RaiseChange();
    }
};

// The marker of the current level.
struct AdventuresLevelModel : ModelBase {
    int Level = 0;
    AdventuresDifficulty DifficultyLevel{};
    bool Ready = false;  // all levels that were won have been counted up, so the player can go on
    ObservableEvent LevelUpdate;  // raised each time Level goes up
};

enum class AdventuresLobbyState : int32_t {
    INVALID = 0,
    TREECLIMB_ACTIVE = 1,
    NO_TREECLIMB = 2,
    TREECLIMB_INCOMING = 3,
    RUN_COMPLETE = 5
};
ENUM_NAMES(AdventuresLobbyState, INVALID, TREECLIMB_ACTIVE, NO_TREECLIMB, TREECLIMB_INCOMING, RUN_COMPLETE)

struct AdventuresLobbyModel : ModelBase {
    static constexpr int Unplaced = std::numeric_limits<int>::max();  // until the adventure is loaded

    int Level = Unplaced;
    const Ref<AdventuresLevelModel> LevelDisplay = Make<AdventuresLevelModel>();
    std::vector<Ref<AdventuresStageModel>> Stages;
    AdventuresLobbyState LobbyState = AdventuresLobbyState::NO_TREECLIMB;
};

}
