// "Exercises" are weekly: in records a challenge of the type WEEKLY_EXERCISE. (One of the type EXERCISE is a quest.)
#pragma once
#include "framework/shell/progress_model.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"
#include "modes/api/records/challenges.h"

namespace Lexaro {

struct PurchaseItemModel;

inline constexpr const char* EXERCISE_BADGE_CATEGORY = "exercise";

enum class ExerciseStates : int32_t {
    DISABLED = 0,
    UPCOMING = 1,
    EXPIRED = 2,
    ACTIVE_NEW = 3,
    ACTIVE = 4,
    ACTIVE_COLLECT = 6,
    COMPLETE = 7
};
enum class ExerciseRewardStates : int32_t { ACTIVE, ACTIVE_LOCKED, COMPLETE, COLLECT, LOCKED };
enum class ExerciseTaskStates : int32_t { ACTIVE, ACTIVE_LATEST, COMPLETE, LOCKED };

struct ExerciseRewardModel : ModelBase {
    int Index = 0;  // from 1
    ExerciseRewardStates VisualState = ExerciseRewardStates::LOCKED;
    bool IsEarnable = false;  // by this player
    bool IsReached = false;
    Ref<HarbixRewardModel> RewardModel;  // may be null
    Ref<HarbixRewardModel> ChallengeRewardModel;  // of the last: the prize for the whole

    Ref<HarbixRewardModel> Displayed() const {
        return !IsEarnable && ChallengeRewardModel ? ChallengeRewardModel : RewardModel;
    }
    Ref<AssetConfig> DisplayRewardSprite() const;
};

struct ExerciseTaskModel : ModelBase {
    Text Id;  // of this player's instance
    int Index = 0;  // from 0
    ExerciseTaskStates VisualState = ExerciseTaskStates::LOCKED;
    bool IsEligible = true;
    DateTime InitTime;
    ProgressModel Progress;
    Text TitleText, BodyText, ButtonText, DeepLink, StyleId;
    ChallengeTier Difficulty{};
    int TargetOpponentId = 0;  // whom he is to play against, if anybody
};

class ExerciseModel : public ModelBase {
public:
    static constexpr int PROGRESS_MAX = 7;

    ExerciseModel();

    Text Id;  // of this player's instance
    Text ChallengeId;  // of what it is an instance of
    bool IsDisabled = true, IsSeen = false, IsRedeemed = false;
    Ref<::Harbix::TimerModel> TimerModel = Make<::Harbix::TimerModel>();
    // in milestones
    const Ref<::Harbix::ProgressModel> ProgressModel = Make<::Harbix::ProgressModel>(0, PROGRESS_MAX);
    Ref<PurchaseItemModel> Cost;  // of the next milestone; null when it is not for sale
    Ref<HarbixRewardModel> ChallengePrizeModel;
    std::vector<Ref<ExerciseRewardModel>> Rewards;
    std::vector<Ref<ExerciseTaskModel>> Tasks;
    ExerciseStates VisualState{};

    void Update();  // all states, from the above
    bool IsPendingComplete() const { return VisualState == ExerciseStates::ACTIVE_COLLECT; }
    Ref<ExerciseRewardModel> NextReward() const;

private:
    void UpdateTaskVisualStates();
    void UpdateRewardVisualStates();
    ExerciseStates OverallState() const;
};

}
