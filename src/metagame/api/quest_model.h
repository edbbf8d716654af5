// Quests, their tasks and their milestones, as the screens show them.
#pragma once
#include "base/order.h"
#include "framework/shell/logo_model.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"
#include "modes/api/enums/challenges.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct QuestMilestoneModel : Object {
    enum class ViewTemplates : int32_t { EMPTY = 0, REWARD = 1 };

    int Index = 0;  // among the quest's milestones
    int Value = 0;  // the progress at which the milestone is reached
    bool IsComplete = false, IsCollected = false;
    float Delay = 0;  // of the animation
    AssetConfig Reward;  // the reward's picture; invalid if there is no reward
    int Quantity = 0;  // of the reward
    Text Title;        // the quest's title, with Value as the goal
    ViewTemplates Template{};

    bool HasReward() const { return Reward.IsValid(); }
    bool CanCollect() const { return IsComplete && !IsCollected && HasReward(); }
    int CompareTo(const QuestMilestoneModel& other) const { return Sign(Value <=> other.Value); }
    bool Equals(const QuestMilestoneModel& other) const { return Value == other.Value; }
};

struct QuestModel : ModelBase, Tracked {
    enum class Difficulties : int32_t { UNKNOWN, NOVICE, INTERMEDIATE, ADVANCED, MASTER, FTUE };
    enum class VisualStates : int32_t { ENABLED, COMPLETE, EXPIRED };

    Text Id, ChallengeId;
    int Priority = 0, DisplayIndex = 0, TargetOpponentId = 0;
    Difficulties Difficulty{};
    // Only a new player's first quest has any of these. It is shown in the inbox and beside the button for a
    // new game, its popup opens when it is complete or has expired, and the server can extend its time.
    bool EnableInbox = false, EnableHomeButton = false, EnableAutoComplete = false, EnableAutoExpire = false,
         EnableExtension = false;
    bool IsIntroSeen = false;  // the player has opened the quest since the start of the program
    bool IsDisabled = false;  // the player has collected the quest, or the server has removed it

    Text StyleId, DisplayTitle, DisplayDescription, DisplayButton, DeepLink;
    ChallengeDisplayStyle DisplayMode{};
    AssetConfig BackgroundSprite, BackgroundPrefab, LobbyBg, LobbyShadow;
    Ref<Harbix::LogoModel> LogoModel;

    const Ref<Harbix::TimerModel> TimerModel = Make<Harbix::TimerModel>();
    const Ref<Harbix::ProgressModel> ProgressModel = Make<Harbix::ProgressModel>();
    std::vector<Ref<QuestMilestoneModel>> Milestones;

    std::vector<Ref<Lexaro::HarbixRewardModel>> Rewards;
    Ref<Lexaro::HarbixRewardModel> HarbixRewardModel;  // the first one in Rewards, or null
    AssetConfig Reward;  // the reward's picture
    HarbixCategoryEnum RewardCategory{};

    std::vector<Ref<QuestModel>> Children;
    Text ParentId, ParentChallengeId;
    bool IsParentComplete = false;

    bool HasExpired() const { return TimerModel->HasExpired(Clock::Instance()->ServerTime()); }
    bool IsUpcoming() const { return TimerModel->IsUpcoming(Clock::Instance()->ServerTime()); }
    bool HasIcon() const { return LogoModel && LogoModel->LogoSprite.IsValid(); }
    bool IsParent() const { return ParentId.Empty(); }
    Text ProgressLabel() const { return Concat(ProgressModel->Progress, "/", ProgressModel->ProgressGoal); }

    // How many milestones are complete before the first one that isn't.
    int MilestoneComplete() const {
        auto isComplete = [](auto& milestone) { return milestone->IsComplete; };
        return int(std::ranges::find(Milestones, false, isComplete) - Milestones.begin());
    }
    float MilestonePercent() const {
        return Milestones.empty() ? 0 : float(MilestoneComplete()) / float(Milestones.size());
    }
    Ref<QuestMilestoneModel> LastCollectableMilestone() const {
        auto last =
            std::ranges::find_if(Milestones | std::views::reverse, [](auto& m) { return m->CanCollect(); });
        return last == Milestones.rend() ? nullptr : *last;
    }
    bool MilestoneCollectable() const { return bool(LastCollectableMilestone()); }
    bool RewardState() const { return ProgressModel->IsComplete() || MilestoneCollectable(); }

    VisualStates VisualState() const {
        if (ProgressModel->IsComplete()) return VisualStates::COMPLETE;
        return HasExpired() || IsParentComplete ? VisualStates::EXPIRED : VisualStates::ENABLED;
    }

    int CompareTo(const QuestModel& other) const {
        auto sortKey = [](const QuestModel& quest) {
            return std::tuple(quest.Priority, quest.DisplayIndex, quest.TimerModel->ExpireTime());
        };
        return Sign(sortKey(*this) <=> sortKey(other));
    }
    // Every quest counts as equal to a quest without a parent.
    bool Equals(const QuestModel& other) const { return other.IsParent() || Id == other.Id; }
};

}
