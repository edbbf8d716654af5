/*
 * Builds quests with their tasks out of the player's EXERCISE challenges, and derives the lobby
 * badge, toasts, popups and reminders from them. HydrateData rebuilds everything when challenges
 * or translations change: it reuses the models of the previous pass, compares old and new progress
 * to queue toasts, and raises the events at the end. _quests holds the quests in order, with the
 * main one first, while _questsById contains their tasks, too. Claims go to the challenges
 * service. What the player has seen, which extensions were requested and which tasks are
 * unreported is kept from one pass to the next.
 */
#include "metagame/challenges/quest_service.h"

#include "app/games/api/start_match.h"
#include "app/lobby/api/lobby_events.h"
#include "app/popups/api/toasts.h"
#include "base/culture.h"
#include "base/strings.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/quest_model.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/leagues_service.h"
#include "modes/api/records/challenges.h"
#include "platform/games/api/deep_link_service.h"
#include "rules/play/api/records/game.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

// ---- Styles ----

void QuestStyle::SetPictures(QuestModel& quest, bool includeReward) {
    const Text style = quest.StyleId.OrIfEmpty("Default");
    // An empty style gives "quest/Default.ab", and a style "Spring" gives "dlc/events/Spring.ab".
    const Text archive = Concat(style == "Default" ? "quest/" : "dlc/events/", style, ".ab");
    quest.LogoModel = Make<LogoModel>();
    quest.LogoModel->LogoSprite = {"Logo_Static", archive};
    quest.LogoModel->LogoAnimatedPrefab = {"Logo", archive};
    quest.BackgroundSprite = {"BG", archive};
    quest.BackgroundPrefab = {"Background", archive};
    quest.LobbyBg = {"Lobby_BG", archive};
    quest.LobbyShadow = {"Lobby_Shadow", archive};
    if (includeReward) quest.Reward = {"Reward", archive};
}

// Sets nothing but the logo, because a task is shown inside the popup of its quest and needs no
// background or lobby pictures.
void QuestSubStyle::SetPictures(QuestModel& task) {
    task.LogoModel = Make<LogoModel>();
    task.LogoModel->LogoSprite = {"Icon", Concat("dlc/icons/", task.StyleId.OrIfEmpty("Default"), ".ab")};
}

// The keys of the reminders. The second one is also saved, because a player gets that reminder only once.
static constexpr const char* EndingSoonReminderKey = "local_quest_notes:ending_soon";
static constexpr const char* AlmostDoneReminderKey = "local_quest_notes:almost_done";

// ---- From challenges to quests ----

void QuestService::Init() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChallengesUpdatedEvent>([this](auto&) { HydrateData(); });
    // The quests hold texts that are already translated, so new translations require a rebuild.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>([this](auto&) { HydrateData(); });
    _connections +=
        Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Connect([this](bool isFocused) {
            // Reminders are planned when the player leaves the app, with the progress reached by
            // then.
            if (!isFocused) return ScheduleReminders();
            Service<ILocalNotificationService> reminders;
            // If the reminder isn't planned any more, it may have appeared, so the saved mark
            // stays and prevents a second one.
            if (!reminders->IsPlanned(AlmostDoneReminderKey)) return;
            reminders->Clear(AlmostDoneReminderKey);
            // The player is back before the reminder has appeared, so it may be planned again.
            PlayerPrefsProxy::DeleteKey(AlmostDoneReminderKey);
        });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& event) {
        // An empty list means that the last popup has closed. If another popup opens on top of the
        // quest's popup, the caller of ShowPopup waits for both.
        if (event.Popups.empty()) _onPopupClosed();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        _onPopupClosed.Forget();  // after a teardown, the caller must not go on
    });
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::CHALLENGES, Weak(this));
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
    // Updates raised before the handlers were registered have been missed, so the first pass is
    // started here.
    HydrateData();
}

bool QuestService::IsLocked() const {
    return Service<ILevelUpService>()->CheckFeatureLocked(
        {FeatureLocks::QUEST_TOASTS, FeatureLocks::CHALLENGES});
}
bool QuestService::GetIsNew() const {
    return !_quests.empty() &&
        Service<IIngameBadgesService>()->IsPending(QUEST_BADGE_CATEGORY, _quests[0]->Id);
}

// Needs at least one quest. at(0) checks this and comes first, so the unchecked accesses after it
// can rely on it. GetEventInfoModel returns null instead.
Ref<EventConfigModel> QuestService::GetEventConfigModel() {
    auto config = Make<EventConfigModel>();
    config->TimerModel = _quests.at(0)->TimerModel;
    config->ProgressModel = _quests[0]->ProgressModel;
    config->RewardsPendingToCollect = NumberOfPendingRewards();
    config->Reward = Make<AssetConfig>(_quests[0]->Reward);
    return config;
}

Ref<EventInfoModel> QuestService::GetEventInfoModel() const {
    if (_quests.empty()) return nullptr;
    auto info = Make<EventInfoModel>();
    info->LogoModel = _quests[0]->LogoModel;
    return info;
}

// A missing reward or icon gives an empty config, which callers recognize by IsValid().
static AssetConfig IconOf(const Ref<HarbixRewardModel>& reward) {
    auto icon = reward ? reward->GetIcon() : nullptr;
    return icon ? *icon : AssetConfig();
}

// Texts from the server can be keys of translated texts. {0} in them stands for the goal.
static Text LocalizeWithGoal(const Text& text, int goal) {
    // The text is passed twice, as the key and as the text itself, so one that isn't a key can
    // still be shown. "Play {0} words" with a goal of 5 becomes "Play 5 words".
    return text.Empty() ? text : Text(Format(LocalizableString{text, text}.Localize(), goal));
}

static std::vector<Ref<QuestMilestoneModel>> MilestonesOf(const ChallengeModel& challenge) {
    std::vector<Ref<QuestMilestoneModel>> milestones;
    for (auto& dto : challenge.Dto->Milestones) {
        auto milestone = Make<QuestMilestoneModel>();
        milestone->Index = int(milestones.size());
        milestone->Value = dto->Milestone;
        milestone->Title = LocalizeWithGoal(challenge.Dto->Label, dto->Milestone);
        // With milestones at 5, 10 and 20, a progress of 12 and an acknowledged progress of 5, the
        // first is collected, the second is complete but not collected, and the third is open.
        milestone->IsComplete = challenge.Progress >= dto->Milestone;
        milestone->IsCollected = challenge.ProgressAcknowledged() >= dto->Milestone;
        // A milestone shows the first of its rewards. Without rewards, it keeps the default
        // template and an empty picture.
        if (!dto->Rewards.empty()) {
            milestone->Reward =
                IconOf(Make<HarbixRewardModel>(dto->Rewards[0]->CommodityKey, dto->Rewards[0]->Quantity));
            milestone->Quantity = dto->Rewards[0]->Quantity;
            milestone->Template = QuestMilestoneModel::ViewTemplates::REWARD;
        }
        milestones.push_back(milestone);
    }
    return milestones;
}

// Returns nothing for a quest without an end. The server sends a date in the distant future for it.
static std::optional<DateTime> EndOf(const ChallengeDto& dto) {
    constexpr double MaxDaysLeft = 3650;
    // An end in 30 days is kept, one in 4000 days is dropped. A date in the past gives a negative
    // number and is kept as well, so that expired quests are recognized.
    const bool ends =
        dto.Expiration && (*dto.Expiration - Clock::Instance()->ServerTime()).TotalDays() < MaxDaysLeft;
    return ends ? dto.Expiration : std::nullopt;
}

// A quest that has only milestones shows the reward of the last one.
static void SetRewards(QuestModel& quest, const ChallengeDto& dto) {
    quest.Rewards.clear();
    for (auto& reward : dto.Rewards) {
        quest.Rewards.push_back(Make<HarbixRewardModel>(reward->CommodityKey, reward->Quantity));
    }
    const Ref<HarbixRewardModel> first = quest.Rewards.empty() ? nullptr : quest.Rewards[0];
    quest.HarbixRewardModel = first;
    quest.RewardCategory = first ? first->Category() : HarbixCategoryEnum::NA;
    const bool hasOnlyMilestones = !first && !quest.Milestones.empty();
    quest.Reward = hasOnlyMilestones ? quest.Milestones.back()->Reward : IconOf(first);
}

// A task has no popup of its own. It is shown in the popup of its quest.
static Text PopupIdOf(const QuestModel& quest) {
    return quest.IsParent() ? quest.ChallengeId : quest.ParentChallengeId;
}

// The action keeps the id, not the quest, so it stays usable however long a toast holds it.
static Action<> MakePopupOpener(const QuestModel& quest) {
    return [id = PopupIdOf(quest)] {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_QUEST, id);
    };
}

// Fills the model of a quest or, with a parent, of a task. A model from the previous pass is
// reused, so views that hold it get the new values. A quest calls this method again for its tasks;
// a task returns before that step, so there is just one level of tasks.
Ref<QuestModel> QuestService::HydrateQuest(
    const ChallengeModel& challenge, const QuestsById& previousQuests, const QuestModel* parent) {
    const ChallengeDto& dto = *challenge.Dto;
    const Ref<QuestModel> quest = previousQuests.Get(dto.Id, Make<QuestModel>());
    _questsById[dto.Id] = quest;
    const bool isFirstQuest = dto.Tier == ChallengeTier::FTUE;
    // Both values are read before the progress is overwritten below. A quest that wasn't in the
    // previous pass counts as not open, so its progress isn't reported as new.
    const bool wasOpen = previousQuests.Contains(dto.Id) && !quest->ProgressModel->IsComplete();
    const int reachedBefore = quest->ProgressModel->Progress;

    quest->Id = dto.Id;
    quest->ChallengeId = challenge.ChallengeId();
    // The cast relies on both enums having the same numbers. ScheduleReminders finds the first
    // quest by the result.
    quest->Difficulty = QuestModel::Difficulties(dto.Tier);
    quest->DisplayTitle = LocalizeWithGoal(dto.Label, challenge.ProgressGoal());
    quest->DisplayDescription = LocalizeWithGoal(dto.Description, challenge.ProgressGoal());
    quest->DisplayButton = LocalizeWithGoal(dto.ActionText, challenge.ProgressGoal());
    quest->DeepLink = dto.ActionDeepLink;
    quest->DisplayMode = dto.DisplayStyle;
    quest->StyleId = dto.StyleId;
    quest->Priority = dto.SortPriority;
    quest->TargetOpponentId = challenge.TargetOpponentId();
    quest->EnableInbox = isFirstQuest;
    quest->EnableHomeButton = isFirstQuest;
    quest->EnableAutoExpire = isFirstQuest && !parent;
    quest->EnableAutoComplete = isFirstQuest && !parent;
    quest->EnableExtension = isFirstQuest && dto.Extensions > 0;

    // A task takes over the times of its quest, whatever its own dates are, so both expire
    // together.
    quest->TimerModel->InitTime = parent ? parent->TimerModel->InitTime : dto.StartDate;
    quest->TimerModel->SetExpireTime(parent ? parent->TimerModel->ExpireTime() : EndOf(dto));
    // Progress beyond the goal is cut off: 12 of 10 is shown as 10 of 10.
    quest->ProgressModel->Progress = std::min(challenge.Progress, challenge.ProgressGoal());
    quest->ProgressModel->ProgressGoal = challenge.ProgressGoal();
    quest->ProgressModel->ProgressAcknowledged = _seenProgressById.Get(dto.Id);
    // The presence of an entry counts, not its value. A player who has seen the quest at a
    // progress of 0 has seen the intro, too.
    quest->IsIntroSeen = _seenProgressById.Contains(dto.Id);
    quest->Milestones = MilestonesOf(challenge);

    SetRewards(*quest, dto);

    if (parent) {
        quest->ParentId = parent->Id;
        quest->ParentChallengeId = parent->ChallengeId;
        quest->IsParentComplete = parent->ProgressModel->IsComplete();
        QuestSubStyle::SetPictures(*quest);
        // Reports the moment of completion: the task was open in the previous pass and is complete
        // now. Later passes find it complete already and don't add it again.
        if (wasOpen && challenge.IsComplete()) _unreportedTasks.push_back(quest);
        return quest;
    }
    // SetRewards has to run before this, because its result decides whether the picture from the
    // style's archive stands in for the reward.
    QuestStyle::SetPictures(*quest, isFirstQuest && !quest->Reward.IsValid());
    quest->Children.clear();
    for (auto& task : _challenges->GetActiveById(dto.Subtasks)) {
        // _questsById holds what this pass has built so far. A task that two quests list is
        // therefore shown under the first of them.
        if (!_questsById.Contains(task->Id())) {
            quest->Children.push_back(HydrateQuest(*task, previousQuests, quest.Get()));
        }
    }
    // Counts from 1, and after the selection above, so skipped tasks leave no gaps.
    for (int index = 0; auto& task : quest->Children) task->DisplayIndex = ++index;

    if (wasOpen) ReportNewProgress(quest, reachedBefore);
    return quest;
}

void QuestService::ReportNewProgress(const Ref<QuestModel>& quest, int previousProgress) {
    // Completion outranks milestones, so a quest gets at most one toast from this method in a
    // pass.
    if (quest->ProgressModel->IsComplete()) return QueueProgressToast(quest, "QUEST_DONE"_text);
    auto isNew = [&](auto& milestone) {
        return milestone->IsComplete && milestone->Value > previousProgress;
    };
    // Searches from the end, so the highest new milestone is reported. If the progress goes from 3
    // to 12 with milestones at 5, 10 and 20, both 5 and 10 are new, and the toast is about 10.
    const auto last = std::ranges::find_if(quest->Milestones | std::views::reverse, isNew);
    if (last != quest->Milestones.rend()) QueueProgressToast(quest, "QUEST_MILESTONE"_text, *last);
}

void QuestService::HydrateData() {
    // While Busy() holds, the pass is dropped as a whole, and quests, badges and toasts stay as
    // they were last built.
    if (Busy()) return;
    auto challenges = _challenges->GetActiveByType(ChallengeType::EXERCISE);
    // The stable sort keeps the order of challenges with the same expiration, so reversing first
    // puts the later ones of the list in front: A and B with the same date become B, A. The first
    // one left becomes the main quest.
    std::ranges::reverse(challenges);
    std::ranges::stable_sort(challenges, {}, [](auto& challenge) { return challenge->Dto->Expiration; });

    const Text oldMainId = _quests.empty() ? nullptr : _quests[0]->Id;
    // Empties the map and keeps the old content, which the pass needs to reuse models and to find
    // out which quests are gone.
    const QuestsById previousQuests = std::exchange(_questsById, {});
    _quests.clear();
    for (auto& challenge : challenges) {
        if (!challenge->Dto->RedeemedDate) {
            _quests.push_back(HydrateQuest(*challenge, previousQuests, nullptr));
        }
    }
    // Models that aren't part of the new pass may still be held by views and toasts, so they are
    // marked and raise their change here. RaiseQuestEvents reaches just the quests in the new map.
    for (auto& [id, quest] : previousQuests) {
        quest->IsDisabled = !_questsById.Contains(id);
        if (quest->IsDisabled) quest->RaiseChange();
    }
    // Comes after the loop above, because it drops unreported tasks by their IsDisabled flag.
    QueueTasksToast();

    // The badge moves when another quest becomes the main one. Progress within the same quest
    // doesn't bring it back.
    if (const Text mainId = _quests.empty() ? nullptr : _quests[0]->Id; mainId != oldMainId) {
        Service<IIngameBadgesService> badges;
        if (!oldMainId.Empty()) badges->RemovePending(QUEST_BADGE_CATEGORY, oldMainId);
        if (!mainId.Empty()) badges->AddPending(QUEST_BADGE_CATEGORY, mainId);
    }
    RaiseQuestEvents();
    RequestExtensions();
}

void QuestService::RaiseQuestEvents() {
    for (auto& quest : _questsById.Values()) quest->RaiseChange();
    LobbyEventChangedEvent::Raise(LobbyEventId::Quest);
    PendingEventRewardsChangedEvent::Raise();
    // Without quests, the loop below raises nothing, so listeners get one event with no quest.
    if (_quests.empty()) DomainEvents::Raise(QuestEvent{});
    for (auto& quest : GetQuests()) DomainEvents::Raise(QuestEvent{quest});
    const int pipCount = GetLobbyPipCount();
    // Stores the new count and compares the old one: going from 1 to 2 raises the event, staying
    // at 2 doesn't.
    const bool hasPipChanged = std::exchange(_pipCount, pipCount) != pipCount;
    if (hasPipChanged) LobbyFooterCounterChangeEvent::Raise(FooterTab::NOTHING, pipCount);
}

// Asks the server only once for each expired quest. If the server refuses, its answer contains the same
// quest again, and would lead to the next request.
void QuestService::RequestExtensions() {
    for (auto& quest : GetQuests()) {
        if (!quest->HasExpired()) continue;
        // The entry consists of the id and the expiration, so a quest that was extended and
        // expires again gets a new request. An expired quest has an expiration, which makes the
        // dereference valid.
        const bool isNew = _requestedExtensions.emplace(quest->Id, *quest->TimerModel->ExpireTime()).second;
        if (isNew) _challenges->ExtendChallenge(quest->Id, nullptr);
    }
}

// ---- Finding quests ----

Ref<QuestModel> QuestService::GetQuest(const Text& id) const {
    if (id.Empty()) return _quests.empty() ? nullptr : _quests[0];
    for (auto& [instanceId, quest] : _questsById) {
        if (id == instanceId || id == quest->ChallengeId) return quest;
    }
    return nullptr;
}

bool IQuestService::HasQuest(const Text& id, bool includeExpired) const {
    auto quest = GetQuest(id);
    return quest && (includeExpired || !quest->HasExpired());
}

int QuestService::GetLobbyPipCount() const {
    // The chest adds 1 if it is ready, since true converts to 1: two quests with rewards and a
    // ready chest give 3. Tasks aren't counted.
    return int(std::ranges::count_if(_quests, [](auto& quest) { return quest->RewardState(); })) +
        Service<IDailyPointChestService>()->IsReadyToCollect();
}

// ---- Actions, toasts and popups ----

void QuestService::Claim(const Ref<QuestModel>& quest, Answer<> done) {
    if (!quest || !(quest->HasExpired() || quest->RewardState())) return done();
    // The result is ignored, so done tells the caller that the request is over, not that it
    // succeeded.
    ChallengesService::Done onAnswered = [done = std::move(done)](auto) { done(); };
    // The order matters. An expired quest is extended, whatever its progress. An incomplete one
    // can get here just by a reached milestone, so it is acknowledged and stays. A complete one is
    // dismissed, and a milestone still to be collected is acknowledged along with that.
    if (quest->HasExpired()) {
        _challenges->ExtendChallenge(quest->Id, std::move(onAnswered));
    } else if (!quest->ProgressModel->IsComplete()) {
        _challenges->AcknowledgedProgress(quest->Id, std::nullopt, std::move(onAnswered));
    } else if (quest->MilestoneCollectable()) {
        _challenges->AcknowledgeAndDismiss(quest->Id, std::move(onAnswered));
    } else {
        _challenges->Dismiss(quest->Id, ChallengesService::Dismissal::Plain, std::move(onAnswered));
    }
}

void FollowTaskLink(const Text& link, const Text& funnel, const Text& source) {
    // Set before the link is followed, so that a game created through the link can find it.
    GameCreateFunnel() = funnel;
    const bool leadsToOffer = link == EnumName(TopLevelRoute::SOCIAL_VIP_UPSELL);
    // The offer gets the source as a second part, as in "SOCIAL_VIP_UPSELL/ENTER_QUEST". Other
    // links are passed on unchanged.
    Service<IDeepLinkService>()->GenerateDeepLink(leadsToOffer ? link + "/" + source : link);
}

void QuestService::Navigate(const Ref<QuestModel>& quest) {
    using enum NavigationViews;
    // ShowPopup may have stored a callback, so it is called even if there is nothing to open.
    if (!quest) return _onPopupClosed();
    // A task with a link leads there directly. A task without one opens the popup of its quest.
    if (!quest->IsParent() && !quest->DeepLink.Empty()) {
        return FollowTaskLink(quest->DeepLink, "QUEST_CHILD", "ENTER_QUEST");
    }
    const bool offersExtension = quest->IsParent() && quest->EnableExtension && quest->HasExpired();
    Service<INavigationService>()->Navigate(offersExtension ? POPUP_QUEST_EXPIRE : POPUP_QUEST,
        PopupIdOf(*quest), [self = Weak(this)](bool opened) {
            // If the popup didn't open, no closing popup will call the callback. Without this
            // line, the caller would go on waiting and MayOpenPopup would keep answering false.
            if (self && !opened) self->_onPopupClosed();
        });
}

void QuestService::PostViewEvent(const Ref<QuestModel>& quest) {
    if (!quest) return;
    // ShowPopup compares this value with the goal, so once the player has seen the complete quest,
    // its popup isn't due any more.
    _seenProgressById.Set(quest->Id, quest->ProgressModel->Progress);
    quest->IsIntroSeen = true;
}

Ref<LexaroToastModel> QuestService::MakeProgressToast(
    const Ref<QuestModel>& quest, LocalizableString title, const Ref<QuestMilestoneModel>& milestone) const {
    auto toast = Make<LexaroToastChallengeModel>();
    toast->Goal = milestone ? milestone->Value : quest->ProgressModel->ProgressGoal;
    // Progress is limited to the goal of this toast. For a milestone at 10 and a progress of 12,
    // it shows 10 of 10, coming from 9.
    toast->Progress = std::min(quest->ProgressModel->Progress, toast->Goal);
    toast->PreviousProgress = std::max(0, toast->Progress - 1);
    const AssetConfig& reward = milestone ? milestone->Reward : quest->Reward;
    if (reward.IsValid()) toast->Reward = Make<AssetConfig>(reward);
    // Follows the same order as the picture: the milestone's own reward, then the quest's first
    // one, then that of the last milestone.
    if (milestone) {
        toast->RewardQuantity = milestone->Quantity;
    } else if (quest->HarbixRewardModel) {
        toast->RewardQuantity = quest->HarbixRewardModel->Quantity;
    } else if (!quest->Milestones.empty()) {
        toast->RewardQuantity = quest->Milestones.back()->Quantity;
    }
    if (quest->HasIcon()) toast->Image = Make<AssetConfig>(quest->LogoModel->LogoSprite);
    toast->Title = std::move(title);
    const Text& goal = milestone ? milestone->Title : quest->DisplayTitle;
    toast->Message = {goal, goal};
    toast->RefId = quest->Id;
    toast->Priority = quest->Priority;
    toast->WaitsForPlayer = true;
    // Holds the quest itself and reads its flags at the time of the test. A waiting toast thus
    // lapses when the quest is disabled, or when a milestone's reward has been collected in the
    // meantime.
    toast->TestValid = [quest, isPrize = bool(milestone)] {
        return !quest->IsDisabled && (!isPrize || quest->MilestoneCollectable());
    };
    toast->ToastSelected = MakePopupOpener(*quest);
    return toast;
}

void QuestService::QueueProgressToast(
    const Ref<QuestModel>& quest, LocalizableString title, const Ref<QuestMilestoneModel>& milestone) {
    Service<IToastService> toasts;
    // Newer progress replaces an older toast of the same quest instead of queuing behind it.
    toasts->DismissToastsForRefId(quest->Id);
    toasts->QueueToast(MakeProgressToast(quest, std::move(title), milestone));
}

// Tells the player about completed tasks. A match can complete several tasks, and the server reports them
// one after the other. Until the player has seen the toast, a single toast covers all of them. If the whole
// quest is complete, the quest has a toast of its own, and its tasks aren't mentioned.
void QuestService::QueueTasksToast() {
    static constexpr const char* TASKS = "tasks";
    Service<IToastService> toasts;
    // Tasks that the player has completed before quests were unlocked aren't reported later.
    if (IsLocked()) _unreportedTasks.clear();
    toasts->DismissToastsForRefId(TASKS);
    // Runs again in each call, because a task may have gone or its quest may have been completed
    // since the task was added.
    std::erase_if(_unreportedTasks, [](auto& task) { return task->IsDisabled || task->IsParentComplete; });
    if (_unreportedTasks.empty()) return;
    const auto& first = _unreportedTasks.front();
    auto toast = MakeProgressToast(first, "QUEST_TASK_DONE"_text);
    if (_unreportedTasks.size() > 1) {
        std::vector<Text> questTitles;
        for (auto& task : _unreportedTasks) {
            const Text questTitle = _questsById.Get(task->ParentId)->DisplayTitle;
            // Names a quest once, even if several of its tasks are done: two tasks of A and one of
            // B give a count of 3 and the names "A, B".
            if (!std::ranges::count(questTitles, questTitle)) questTitles.push_back(questTitle);
        }
        const Text title =
            Format(LocalizableString{"QUEST_TASKS_DONE"_text}.Localize(), _unreportedTasks.size());
        const Text names = Join(questTitles, ", ");
        toast = Make<LexaroToastChallengeModel>();
        toast->Title = {title, title};
        toast->Message = {names, names};
        toast->ToastSelected = MakePopupOpener(*first);
    }
    // Replaces the task's own id, so the dismissal above finds this toast whichever tasks it
    // covers.
    toast->RefId = TASKS;
    toast->WaitsForPlayer = true;
    toast->Priority = ToastPriorities::SUBCHALLENGE_COMPLETED;
    // The test from MakeProgressToast looks at the first task alone, which doesn't fit a toast for
    // several. Outdated tasks are removed by the rebuild in each pass instead.
    toast->TestValid = nullptr;
    toast->ToastSeen = [self = Weak(this)] {
        if (self) self->_unreportedTasks.clear();
    };
    // Keeps its own copy, because ToastSeen clears the shared list. A missed toast puts its tasks
    // back in front of newer ones and is queued again.
    toast->ToastMissed = [self = Weak(this), missed = _unreportedTasks] {
        if (!self) return;
        self->_unreportedTasks.insert(self->_unreportedTasks.begin(), missed.begin(), missed.end());
        self->QueueTasksToast();
    };
    toasts->QueueToast(toast);
}

// On the page with all quests, no popup is needed: the quest's card offers the same.
bool QuestService::MayOpenPopup() const {
    const bool isAtQuests =
        Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_CHALLENGES;
    return !isAtQuests && !_onPopupClosed && !Service<ITriggerService>()->FtueRunning() &&
        !Service<IPopupsService>()->IsPopupOpen() &&
        Service<ILeaguesService>()->State() != LeagueState::OVER &&
        !Service<IBlitzService>()->IsFastClockRunning();
}

void QuestService::ShowPopup(Answer<> done) {
    auto isDue = [this](const Ref<QuestModel>& quest) {
        if (quest->HasExpired()) {
            const bool isBeingExtended =
                _requestedExtensions.contains({quest->Id, *quest->TimerModel->ExpireTime()});
            return quest->EnableAutoExpire && !isBeingExtended;
        }
        const bool isSeen = _seenProgressById.Get(quest->Id) >= quest->ProgressModel->ProgressGoal;
        return quest->EnableAutoComplete && quest->ProgressModel->IsComplete() && !isSeen;
    };
    const auto dueQuest = std::ranges::find_if(_quests, isDue);
    // The caller gets its answer at once if no popup opens, so it can call this at any time and go
    // on afterwards.
    if (dueQuest == _quests.end() || !MayOpenPopup()) return done();
    // MayOpenPopup knows by this callback that a popup is open, so it is set even if the caller needs none.
    if (!done) done = [] {};
    // Has to be stored before Navigate, which may call it if the popup doesn't open.
    _onPopupClosed = std::move(done);
    Navigate(*dueQuest);
}

// ---- Reminders ----

// Reminds new players of their first quest, if its reward is a tile.
void QuestService::ScheduleReminders() {
    static constexpr const char* QUEST_EXPIRE_WARNING_TPS_ID = "5b0c7e1a-93d4-4f62-8a17-c2e6d94b30f8";
    static constexpr const char* QUEST_ALMOST_DONE_TPS_ID = "e8417d26-0b5f-4c39-9d80-71a3f5c2be64";
    Service<ILocalNotificationService> reminders;
    // Cleared before the conditions are tested, so that an old reminder doesn't remain for a quest
    // that is gone or no longer qualifies.
    reminders->Clear(EndingSoonReminderKey);
    auto first = std::ranges::find(
        _quests, QuestModel::Difficulties::FTUE, [](auto& quest) { return quest->Difficulty; });
    // SetRewards sets a category other than NA just for a quest with a reward of its own, so
    // HarbixRewardModel can't be null after this test.
    if (first == _quests.end() || (*first)->RewardCategory != HarbixCategoryEnum::VANITY_TILE) return;

    const QuestModel& quest = **first;
    auto config = Settings::FirstQuestNotices();
    auto scheduleReminder = [&](const char* key, DateTime when, const LocalizableString& text, int number,
                                const char* trackingId) {
        reminders->Set(key, when,
            Format(text.Localize(), number, CommodityName(quest.HarbixRewardModel->CommodityKey, 1)),
            IDeepLinkService::FormatDeepLink(trackingId, TopLevelRoute::QUEST_INFO, quest.ChallengeId));
    };
    const DateTime now = Clock::Instance()->ServerTime();
    // With an end at 20:00 and a warning 3 hours ahead, the reminder is set for 17:00, and left
    // out if it is later than that already. Without an end, the calculation starts from now, so
    // the result isn't in the future and nothing is set.
    if (const DateTime warning =
            quest.TimerModel->ExpireTime().value_or(now).AddHours(-config->HoursExpirationWarning);
        warning > now) {
        scheduleReminder(EndingSoonReminderKey, warning, "LOCAL_PUSH_FTUE_QUEST_ENDING_SOON"_text,
            config->HoursExpirationWarning, QUEST_EXPIRE_WARNING_TPS_ID);
    }
    const int stepsLeft = quest.ProgressModel->ProgressGoal - quest.ProgressModel->Progress;
    // Tests for equality: with a goal of 10 and a threshold of 2, this holds at a progress of
    // exactly 8, not at 9.
    if (stepsLeft == config->AlmostDoneThreshold && !PlayerPrefsProxy::GetBool(AlmostDoneReminderKey)) {
        scheduleReminder(AlmostDoneReminderKey, now.AddSeconds(config->SecondsAlmostDoneDelay),
            "LOCAL_PUSH_FTUE_QUEST_ALMOST_DONE"_text, config->AlmostDoneThreshold, QUEST_ALMOST_DONE_TPS_ID);
        // Saved when the reminder is planned, not when it appears. The focus handler in Init
        // deletes the mark if the player returns before that.
        PlayerPrefsProxy::PutBool(AlmostDoneReminderKey, true);
    }
}

}
