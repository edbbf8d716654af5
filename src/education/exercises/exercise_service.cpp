/*
 * Turns the player's weekly challenge into the models that the exercise views show. Each
 * ChallengesUpdatedEvent runs HydrateData, which copies the first active weekly challenge into the
 * one ExerciseModel: its milestones become Rewards and its subtasks become Tasks. UpdateExercise
 * then sets the price of the next milestone, derives the visual states and raises the events to
 * which the views listen. Collect and BuyProgress only send requests; new progress reaches the
 * model with the next hydration. The service also supplies the exercise's tile in the events lobby
 * and plans a local reminder.
 */
#include "app/lobby/api/global_popup_manager.h"
#include "app/popups/api/toasts.h"
#include "base/culture.h"
#include "education/api/exercise_service.h"
#include "education/api/records/settings.h"
#include "education/api/triggers.h"
#include "education/exercises/exercise_model.h"
#include "education/exercises/register.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_config.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/challenges/challenges_service.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/lobby_event.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/games/api/deep_link_service.h"
#include "rules/play/api/records/game.h"
#include "rules/triggers/api/rules_hold.h"
#include "sdk/care/api/local_notifications.h"

namespace Lexaro {

// ---- The model ----

Ref<AssetConfig> ExerciseRewardModel::DisplayRewardSprite() const {
    // Without a reward the sprite is null, so callers must expect that.
    auto reward = DisplayedReward();
    return reward ? reward->GetBestIcon(reward->Quantity) : nullptr;
}

// Makes the rows once; hydration later refills these same objects, so a list that holds them stays
// valid from one update to the next.
ExerciseModel::ExerciseModel() {
    for (int i = 0; i < PROGRESS_MAX; ++i) {
        // Rewards count from 1 because Index is compared with Progress: milestone 3 is reached at
        // progress 3. Tasks count from 0 because their Index is a position in the sorted
        // challenges.
        Rewards.emplace_back(Make<ExerciseRewardModel>())->Index = i + 1;
        Tasks.emplace_back(Make<ExerciseTaskModel>())->Index = i;
    }
}

// The rewards must be updated before OverallState, which looks for rewards in the state COLLECT.
void ExerciseModel::Update() {
    UpdateTaskVisualStates();
    UpdateRewardVisualStates();
    VisualState = OverallState();
}

// Goes through the week backwards, so the first open task it meets is the latest one. If task 0 is
// complete, 1 to 3 are open and 4 to 6 start later, then 3 becomes ACTIVE_LATEST, 1 and 2 become
// ACTIVE, and 4 to 6 are LOCKED.
void ExerciseModel::UpdateTaskVisualStates() {
    using enum ExerciseTaskStates;
    bool isLatest = true;
    for (auto& task : std::views::reverse(Tasks)) {
        const bool isOpen =
            task->IsEligible && task->InitTime <= TimerModel::GetCurrentTime() && !TimerModel->IsUpcoming();
        // Tested before isOpen, so a finished task stays COMPLETE even if the player is no longer
        // eligible for it.
        if (task->Progress.IsComplete()) {
            task->VisualState = COMPLETE;
        } else if (!isOpen) {
            task->VisualState = LOCKED;
        } else {
            task->VisualState = isLatest ? ACTIVE_LATEST : ACTIVE;
            isLatest = false;
        }
        task->RaiseChange();
    }
}

// Compares each milestone with the progress made and the progress already acknowledged. With
// progress 3, 1 acknowledged and every milestone earnable, milestone 1 is COMPLETE, 2 and 3 are
// COLLECT, 4 is ACTIVE and the others are LOCKED.
void ExerciseModel::UpdateRewardVisualStates() {
    using enum ExerciseRewardStates;
    // The last milestone also carries the prize for the whole exercise. It is set before
    // RaiseChange, so listeners find it in place.
    Rewards.back()->ChallengeRewardModel = ChallengePrizeModel;
    bool isNext = true;
    for (auto& reward : Rewards) {
        reward->IsReached = reward->Index <= ProgressModel->Progress;
        // A milestone that can't be earned leaves isNext alone, so ACTIVE moves on to the next
        // earnable one: at progress 3 with 4 not earnable, 5 is ACTIVE. The last milestone is
        // exempt because the prize for the whole exercise hangs on it.
        if (!reward->IsEarnable && reward != Rewards.back()) {
            reward->VisualState = reward->IsReached ? ACTIVE_LOCKED : LOCKED;
        } else if (reward->Index <= ProgressModel->ProgressAcknowledged) {
            reward->VisualState = COMPLETE;
        } else if (reward->IsReached) {
            reward->VisualState = COLLECT;
        } else {
            reward->VisualState = isNext ? ACTIVE : LOCKED;
            isNext = false;
        }
        reward->RaiseChange();
    }
}

// The order of the tests is the order of precedence. A waiting reward comes before the timer, so
// an exercise that runs out after its last hydration stays ACTIVE_COLLECT while there is something
// to collect.
ExerciseStates ExerciseModel::OverallState() const {
    using enum ExerciseStates;
    if (IsRedeemed) return COMPLETE;
    if (IsDisabled) return DISABLED;
    auto isCollectable = [](auto& reward) { return reward->VisualState == ExerciseRewardStates::COLLECT; };
    // The player may have collected all milestones without getting the prize for the whole exercise, because
    // a request was lost. That prize can still be collected.
    if (std::ranges::any_of(Rewards, isCollectable) || ProgressModel->IsComplete()) return ACTIVE_COLLECT;
    if (TimerModel->HasExpired()) return EXPIRED;
    if (TimerModel->IsUpcoming()) return UPCOMING;
    return IsSeen ? ACTIVE : ACTIVE_NEW;
}

// Finds the first milestone that is collectable or being worked on, and falls back to the last
// one, so the result is never null. It reads the visual states, so it is only as fresh as the last
// Update.
Ref<ExerciseRewardModel> ExerciseModel::NextReward() const {
    using enum ExerciseRewardStates;
    auto next = std::ranges::find_if(Rewards,
        [](auto& reward) { return reward->VisualState == ACTIVE || reward->VisualState == COLLECT; });
    return next == Rewards.end() ? Rewards.back() : *next;
}

// ---- The service ----

namespace {

// Holds the id of the exercise seen last, not a flag. The next exercise has another id and so
// counts as new without any reset.
constexpr const char* SEEN_KEY = "ExerciseService.ISSEEN";
constexpr const char* NEW_WEEK_NOTE = "local_exercise_notes:new_week";

// Only the first prize is shown. An empty list gives null, which makes a milestone unearnable in
// HydrateRewards.
Ref<HarbixRewardModel> FirstRewardOf(const std::vector<Ref<Prize>>& prizes) {
    return prizes.empty() ? nullptr : Make<HarbixRewardModel>(prizes[0]->CommodityKey, prizes[0]->Quantity);
}

// No rules means that everyone qualifies.
bool MeetsRules(const std::vector<Ref<RuleDto>>& rules) {
    return rules.empty() || RulesHold(rules);
}

// The state that belongs to one player. LoadListings compares _exercise to find out whether this
// state has been replaced while its request was under way.
struct ExerciseOfPlayer {
    Ref<ExerciseModel> _exercise = Make<ExerciseModel>();
    ILexaroPurchaseService::Products _listings;
    bool _isLoadingListings = false;
    DateTime _reminderTime;  // when the last planned reminder is shown
};

// Serves the popup through IExerciseService and the lobby through ILobbyEvent, both from the same
// _exercise. Tracked lets the toast and the listings request hold the service through Weak(this).
class ExerciseService final : public BaseService,
                              OfPlayer<ExerciseOfPlayer>,
                              public IExerciseService,
                              public ILobbyEvent,
                              public Tracked {
public:
    void Init() override {
        Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
        _connections += DomainEvents::RegisterDomainEventHandler<ChallengesUpdatedEvent>(
            [this](auto&) { HydrateData(); });
        // The challenges may have been loaded before the handler was registered. If they aren't
        // loaded yet, this call returns at once and the event does the work later.
        HydrateData();
    }

    Ref<ExerciseModel> Exercise() const override { return _exercise; }

    // Stores the id, so the exercise stays seen after a restart, and moves the badge to seen.
    // IsSeen must be set before UpdateExercise, which then turns ACTIVE_NEW into ACTIVE.
    void PostSeen() override {
        _exercise->IsSeen = true;
        PlayerPrefsProxy::PutString(SEEN_KEY, _exercise->Id);
        PlayerPrefsProxy::Save();
        Service<IIngameBadgesService>()->AddSeen(EXERCISE_BADGE_CATEGORY, _exercise->Id);
        UpdateExercise();
    }

    // Rewards that this player can't get are skipped on the way to the next one.
    void Collect(Answer<HarbixResponse<>> callback) override {
        // If everything is complete and acknowledged, only the dismissal is left to do. If
        // everything is complete but not acknowledged, one request does both. Otherwise the
        // progress is acknowledged up to the next reward.
        const auto& progress = *_exercise->ProgressModel;
        if (progress.IsComplete() && progress.IsAcknowledgedComplete()) {
            return _challenges->Dismiss(
                _exercise->Id, ChallengesService::Dismissal::Plain, std::move(callback));
        }
        if (progress.IsComplete()) {
            return _challenges->AcknowledgeAndDismiss(_exercise->Id, std::move(callback));
        }
        // With progress 4, 1 acknowledged and milestone 2 not earnable, the next reward is 3, so 2
        // and 3 are acknowledged together. The minimum matters when the next reward isn't reached
        // yet: with progress 3 and milestone 3 not earnable, the next is 4, but only 3 may be
        // acknowledged.
        _challenges->AcknowledgedProgress(
            _exercise->Id, std::min(_exercise->NextReward()->Index, progress.Progress), std::move(callback));
    }

    // Buys the milestone after the current progress and then collects it. The callback is answered
    // on the early exit too, because the popup stays busy until it gets an answer.
    void BuyProgress(Answer<HarbixResponse<>> callback) override {
        const auto cost = _exercise->IsDisabled ? nullptr : _exercise->Cost;
        if (!cost) Log().Error(_exercise->IsDisabled ? "Invalid Exercise" : "Invalid Cost");
        if (!cost || !_store->EnsureCanAfford(*cost, "buy_progress")) {
            return callback(HarbixDataState::ERROR);
        }
        auto request = Make<PurchaseChallengeProgressRequest>();
        request->ChallengeId = _exercise->Id;
        request->ListingId = cost->Name;
        // Must name the same milestone as the listing that UpdateExercise chose for Cost: at
        // progress 3 both are milestone 4.
        request->Milestone = _exercise->ProgressModel->Progress + 1;
        _challenges->PurchaseProgress(_exercise->ChallengeId, cost, request,
            [this, callback = std::move(callback)](HarbixResponse<> bought) mutable {
                // Hands the callback on to Collect, so the caller gets one answer for both steps.
                if (bought.IsSuccess()) return Collect(std::move(callback));
                // The server may know of progress that this client doesn't know yet.
                _challenges->RefreshAssignedChallenges();
                callback(bought);
            });
    }

    // ---- Its tile in the events lobby ----

    EventFeatureModel GetEventFeatureModel() const override {
        return {.Id = LobbyEventId::Exercises, .BadgeCategory = EXERCISE_BADGE_CATEGORY};
    }
    FeatureLocks FeatureLock() const override { return FeatureLocks::EXERCISES; }
    bool IsConfigEnabled() const override { return true; }
    bool IsLocked() const override {
        return Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::EXERCISES);
    }
    // IsDisabled is only worked out during hydration, so the timer is asked as well, in case the
    // exercise has run out since.
    bool ExistsModel() const override {
        return !_exercise->IsDisabled && !_exercise->TimerModel->HasExpired();
    }
    Text GetDescriptionText() const override { return "EXERCISE_TILE_TEXT"_text.Localize(); }
    // Relies on the badge, which HydrateData adds for a new id and PostSeen marks as seen.
    bool GetIsNew() const override {
        return ExistsModel() &&
            Service<IIngameBadgesService>()->IsPending(EXERCISE_BADGE_CATEGORY, _exercise->Id);
    }
    // The popup's collect button uses the same test, so the tile and the button agree.
    int NumberOfPendingRewards() const override { return _exercise->IsPendingComplete(); }
    void OnActiveClicked(EventsLobbyContainerId) override {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_EXERCISES);
    }

    Ref<EventConfigModel> GetEventConfigModel() override {
        auto config = Make<EventConfigModel>();
        config->TimerModel = _exercise->TimerModel;
        config->ProgressModel = _exercise->ProgressModel;
        config->RewardsPendingToCollect = NumberOfPendingRewards();
        config->Reward = _exercise->NextReward()->DisplayRewardSprite();
        if (auto reward = _exercise->NextReward()->DisplayedReward()) {
            config->RewardCategory = reward->Category();
        }
        return config;
    }

private:
    // Rebuilds the model from the loaded challenges. It runs on every challenge update, so each
    // step must bear being repeated with unchanged data.
    void HydrateData() {
        if (!_challenges->IsLoaded()) return;
        // Taken before HydrateFrom overwrites the id; the comparison below needs both.
        const Text oldId = _exercise->Id;
        const auto assigned = _challenges->GetActiveByType(ChallengeType::WEEKLY_EXERCISE);
        // Disabled unless HydrateFrom finds that the timer is still running. If nothing is
        // assigned, the old id and contents stay, but the exercise counts as disabled.
        _exercise->IsDisabled = true;
        if (assigned.empty()) {
            ReportNoExercise();
        } else {
            HydrateFrom(*assigned[0]);
        }
        // Moves the pending badge from the old exercise to the new one. On the first load there is
        // no old one to remove.
        if (_exercise->Id != oldId) {
            if (!oldId.Empty()) {
                Service<IIngameBadgesService>()->RemovePending(EXERCISE_BADGE_CATEGORY, oldId);
            }
            Service<IIngameBadgesService>()->AddPending(EXERCISE_BADGE_CATEGORY, _exercise->Id);
        }
        UpdateExercise();
        PlanReminder();
        // Listings are kept once they have arrived. An empty answer leads to another request at
        // the next hydration.
        if (!_exercise->IsDisabled && _listings.empty()) LoadListings();
    }

    void HydrateFrom(const ChallengeModel& challenge) {
        ExerciseModel& exercise = *_exercise;
        const ChallengeDto& dto = *challenge.Dto;
        exercise.Id = challenge.Id();
        exercise.ChallengeId = challenge.ChallengeId();
        exercise.IsSeen = PlayerPrefsProxy::GetString(SEEN_KEY) == exercise.Id;
        exercise.TimerModel = Make<TimerModel>(dto.StartDate, dto.Expiration);
        exercise.IsDisabled = exercise.TimerModel->HasExpired();
        // A redeemed exercise isn't finished while progress is unacknowledged: with progress 7 and
        // 5 acknowledged, milestones 6 and 7 can still be collected.
        exercise.IsRedeemed = dto.RedeemedDate && challenge.ProgressAcknowledged() >= challenge.Progress;
        exercise.ChallengePrizeModel = FirstRewardOf(dto.Rewards);
        exercise.ProgressModel->ProgressGoal = challenge.ProgressGoal();
        exercise.ProgressModel->ProgressAcknowledged = challenge.ProgressAcknowledged();
        exercise.ProgressModel->ForceUpdateProgress(challenge.Progress);
        HydrateRewards(dto.Milestones);
        // Comes after the progress is set, because the toast for finished tasks reads it.
        HydrateTasks(_challenges->GetActiveById(dto.Subtasks));
    }

    void HydrateRewards(const std::vector<Ref<ChallengeMilestoneDto>>& milestones) {
        // The counts must match exactly, since each Index picks a milestone below. On a mismatch
        // the rewards keep their earlier contents.
        if (milestones.size() != _exercise->Rewards.size()) {
            return Log().Error("ExerciseService - Invalid milestone count");
        }
        for (auto& reward : _exercise->Rewards) {
            auto& milestone = *milestones[size_t(reward->Index - 1)];
            reward->RewardModel = FirstRewardOf(milestone.Rewards);
            // A milestone without a prize can't be earned, whatever its rules say.
            reward->IsEarnable = reward->RewardModel && MeetsRules(milestone.EligibilityRules);
            reward->IsForSale = milestone.CanPurchase;
        }
    }

    // The tasks keep the order of the week, even if some of them are complete.
    void HydrateTasks(ChallengesService::Challenges challenges) {
        // Extra challenges are allowed and left out after sorting, but too few would leave rows
        // without data. In that case the tasks stay as they were.
        if (challenges.size() < _exercise->Tasks.size()) {
            return Log().Error("ExerciseService - Invalid tasks count");
        }
        // Sorts the method's own copy. Challenges of equal priority keep the order in which they
        // came.
        std::ranges::stable_sort(
            challenges, {}, [](auto& challenge) { return challenge->Dto->SortPriority; });
        std::vector<Text> finishedTitles;
        for (auto& task : _exercise->Tasks) {
            const ChallengeModel& challenge = *challenges[size_t(task->Index)];
            const ChallengeDto& dto = *challenge.Dto;
            // Must be read before the id is replaced. Only a task that was open in this same row
            // and is complete now gets a toast, so tasks that were already finished at the first
            // load stay quiet.
            const bool isSameWeek = task->Id == challenge.Id();
            const bool wasOpen = isSameWeek && !task->Progress.IsComplete();
            task->Id = challenge.Id();
            task->TitleText = FormatInvariant(
                LocalizableString(dto.Label, dto.Label).Localize().View(), challenge.ProgressGoal());
            task->BodyText = LocalizableString(dto.Description, dto.Description).Localize();
            task->ButtonText = LocalizableString(dto.ActionText, dto.ActionText).Localize();
            task->Difficulty = dto.Tier;
            task->TargetOpponentId = challenge.TargetOpponentId();
            task->StyleId = dto.StyleId;
            task->DeepLink = dto.ActionDeepLink;
            // A task without a start date is open from now on.
            task->InitTime = dto.StartDate.value_or(TimerModel::GetCurrentTime());
            task->IsEligible = MeetsRules(dto.ProgressEligibility);
            task->Progress.ProgressGoal = challenge.ProgressGoal();
            // Capped at the goal, so 12 of 10 is shown as 10/10.
            task->Progress.Progress = std::min(challenge.Progress, challenge.ProgressGoal());
            if (wasOpen && task->Progress.IsComplete()) finishedTitles.push_back(task->TitleText);
        }
        if (!finishedTitles.empty()) ShowFinishedTasks(finishedTitles);
    }

    // Shows one toast however many tasks were finished. A single task is named in the message; for
    // several, the title gives their number and the message the name of the exercise.
    void ShowFinishedTasks(const std::vector<Text>& tasks) {
        const Text summary = Format(LocalizableString{"QUEST_TASKS_DONE"_text}.Localize(), tasks.size());
        auto toast = Make<LexaroToastChallengeModel>();
        toast->Title = tasks.size() > 1 ? LocalizableString{summary, summary} : "EXERCISE_TASK_DONE"_text;
        toast->Message = tasks.size() > 1 ? "EXERCISE_TITLE"_text : LocalizableString{tasks[0], tasks[0]};
        toast->Image = Make<AssetConfig>("emblem", "exercises/shared.ab");
        toast->Progress = _exercise->ProgressModel->Progress;
        // Assumes one step of progress for each finished task: progress 5 after two tasks starts
        // the bar at 3. It can't go below 0.
        toast->PreviousProgress = std::max(0, toast->Progress - int(tasks.size()));
        toast->Goal = _exercise->ProgressModel->ProgressGoal;
        toast->RefId = tasks[0];
        // Seeing the toast counts as seeing the exercise.
        toast->ToastSeen = [self = Weak(this)] {
            if (self) self->PostSeen();
        };
        toast->ToastSelected = [] {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_EXERCISES);
        };
        Service<IToastService>()->QueueToast(toast);
    }

    // Brings everything that is derived up to date, and must run after a change to the progress,
    // the listings or IsSeen. At progress 3 it looks for "milestone_4". After the last milestone
    // no reward matches, so Cost becomes null.
    void UpdateExercise() {
        const int next = _exercise->ProgressModel->Progress + 1;
        const Text listingId = Concat("milestone_", next);
        // Listings without debits are passed over because the popup reads the first debit of Cost.
        auto listing = std::ranges::find_if(
            _listings, [&](auto& item) { return item->ListingId == listingId && !item->Debits.empty(); });
        const bool isForSale = std::ranges::any_of(
            _exercise->Rewards, [&](auto& reward) { return reward->Index == next && reward->IsForSale; });
        _exercise->Cost = isForSale && listing != _listings.end() ? *listing : nullptr;
        // The states must be ready before the events go out, since the handlers read them.
        _exercise->Update();
        ExerciseEvent::Raise(_exercise);
        LobbyEventChangedEvent::Raise(LobbyEventId::Exercises);
        PendingEventRewardsChangedEvent::Raise();
    }

    void LoadListings() {
        // Sets the flag and tests its old value in one step, so a second hydration doesn't send
        // another request while the first is open.
        if (std::exchange(_isLoadingListings, true)) return;
        _store->GetProducts("ChallengeProgressPurchase",
            [self = Weak(this), exercise = _exercise](const ILexaroPurchaseService::Products& products) {
                // After a restart of the client, _exercise is another object.
                if (!self || self->_exercise != exercise) return;
                self->_isLoadingListings = false;
                self->_listings = products;
                // Until now Cost was null for lack of listings; this puts the price on a page that
                // is already open.
                self->UpdateExercise();
            });
    }

    // Hydration may run often, so the trigger is checked at most once in 60 seconds, and not at
    // all while the feature is locked.
    void ReportNoExercise() {
        const DateTime now = TimerModel::GetCurrentTime();
        if (IsLocked() || now < _nextNoExerciseEvent) return;
        _nextNoExerciseEvent = now.AddSeconds(60);
        Service<ITriggerService>()->CheckTrigger(Triggers::NoActiveExercise);
    }

    // Plans a reminder of next week's exercise. Reminders are only shown while the player does something
    // else.
    void PlanReminder() {
        Service<ILocalNotificationService> notes;
        // Earlier versions of the game have set these.
        for (auto* key : {"local_exercise_notes:new_day", "local_exercise_notes:ends_soon"}) {
            notes->Clear(key);
        }
        const auto end = _exercise->TimerModel->ExpireTime();
        // Also removes a reminder that was planned before this mode was switched on.
        if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) return notes->Clear(NEW_WEEK_NOTE);
        // The last reminder has yet to be shown.
        if (!end || _reminderTime > TimerModel::GetCurrentTime()) return;
        const auto values = Settings::ExercisesPushValues();
        // A missing or unreadable setting counts as 0, which puts the reminder at the very end of
        // the exercise. With 90, an end at 08:00 gives 09:30.
        const int minutes = ParseNumber<int>(values.Get("minutesAfterNewWeek")).value_or(0);
        _reminderTime = end->AddMinutes(minutes);
        notes->Set(NEW_WEEK_NOTE, _reminderTime, "LOCAL_PUSH_EXERCISE_NEW_WEEK"_text.Localize(),
            IDeepLinkService::FormatDeepLink(
                "5b0e7c1a-92d4-4f36-8a57-c3e1d06f24b9", TopLevelRoute::EXERCISES));
    }

    // The earliest time at which ReportNoExercise may check its trigger again.
    DateTime _nextNoExerciseEvent;
    Service<ChallengesService> _challenges;
    Service<ILexaroPurchaseService> _store;
};

}

static void RegisterExerciseService() {
    CommonServiceFactory::Register<IExerciseService, ExerciseService>();
    // The lambda reads IsDisabled when it is called, not at registration, so it follows the
    // current state of the exercise.
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_EXERCISES, [](auto&) {
        return Service<IExerciseService>()->Exercise()->IsDisabled
            ? nullptr
            : Make<PopupConfig>("Exercise_Popup", "exercises/shared.ab");
    });
}

// Ties the views, the service and the route together. The route is the one that the reminder's
// deep link uses.
const Feature ExercisesFeature{
    .parts = RegisterExercises,
    .services = RegisterExerciseService,
    .start = {{StartStage::LATE, Initialize<IExerciseService>}},
    .links = {{TopLevelRoute::EXERCISES, NavigationViews::POPUP_EXERCISES}},
};

}
