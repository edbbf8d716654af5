// The weekly exercise. The server sends it as a challenge of the type WEEKLY_EXERCISE. (Challenges of the
// type EXERCISE are quests.)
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
ENUM_NAMES(ExerciseRewardStates, ACTIVE, ACTIVE_LOCKED, COMPLETE, COLLECT, LOCKED)
enum class ExerciseTaskStates : int32_t { ACTIVE, ACTIVE_LATEST, COMPLETE, LOCKED };
ENUM_NAMES(ExerciseTaskStates, ACTIVE, ACTIVE_LATEST, COMPLETE, LOCKED)

// A milestone and its reward.
struct ExerciseRewardModel : ModelBase {
    int Index = 0;  // from 1
    ExerciseRewardStates VisualState = ExerciseRewardStates::LOCKED;
    bool IsEarnable = false;  // whether this player can get RewardModel
    bool IsReached = false;
    bool IsForSale = false;
    Ref<HarbixRewardModel> RewardModel;  // may be null
    // The prize for the whole exercise. Only the last milestone has it.
    Ref<HarbixRewardModel> ChallengeRewardModel;

    Ref<HarbixRewardModel> DisplayedReward() const {
        return !IsEarnable && ChallengeRewardModel ? ChallengeRewardModel : RewardModel;
    }
    Ref<AssetConfig> DisplayRewardSprite() const;
};

struct ExerciseTaskModel : ModelBase {
    Text Id;  // of the player's instance of the task
    int Index = 0;  // from 0
    ExerciseTaskStates VisualState = ExerciseTaskStates::LOCKED;
    bool IsEligible = true;
    DateTime InitTime;
    ProgressModel Progress;
    Text TitleText, BodyText, ButtonText, DeepLink, StyleId;
    ChallengeTier Difficulty{};
    int TargetOpponentId = 0;  // the opponent whom the task demands, or 0
};

class ExerciseModel : public ModelBase {
public:
    static constexpr int PROGRESS_MAX = 7;

    ExerciseModel();

    Text Id;  // of the player's instance of the exercise
    Text ChallengeId;  // of the exercise itself
    bool IsDisabled = true, IsSeen = false, IsRedeemed = false;
    Ref<::Harbix::TimerModel> TimerModel = Make<::Harbix::TimerModel>();
    // Counts the milestones.
    const Ref<::Harbix::ProgressModel> ProgressModel = Make<::Harbix::ProgressModel>(0, PROGRESS_MAX);
    Ref<PurchaseItemModel> Cost;  // of the next milestone; null if it isn't for sale
    Ref<HarbixRewardModel> ChallengePrizeModel;
    std::vector<Ref<ExerciseRewardModel>> Rewards;
    std::vector<Ref<ExerciseTaskModel>> Tasks;
    ExerciseStates VisualState{};

    void Update();  // derives all visual states from the other members
    bool IsPendingComplete() const { return VisualState == ExerciseStates::ACTIVE_COLLECT; }
    Ref<ExerciseRewardModel> NextReward() const;

private:
    void UpdateTaskVisualStates();
    void UpdateRewardVisualStates();
    ExerciseStates OverallState() const;
};

}
