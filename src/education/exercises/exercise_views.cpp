/*
 * Shows the weekly exercise as a button in the lobby, a popup with tasks and milestones, and a
 * smaller popup with the details of one reward. The button and the main popup listen to
 * ExerciseEvent and copy the model into observable fields, which are bound to the screen. The rows
 * hold the service's own task and reward objects, so Refresh doesn't rebuild the lists. Presses go
 * back through IExerciseService, and the popup stays busy until the answer arrives.
 */
#include "app/popups/api/generic_prompt_popup.h"
#include "education/api/enums/ftue_sequences.h"
#include "education/api/exercise_service.h"
#include "education/exercises/exercise_model.h"
#include "education/exercises/register.h"
#include "engine/scroll_rect.h"
#include "framework/binders/auto_scroll.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/triggers.h"
#include "metagame/challenges/challenges_service.h"
#include "metagame/challenges/quest_service.h"
#include "metagame/prize_boxes/disclosure.h"
#include "modes/api/masters_service.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

namespace {

// Answers no until the masters service is ready, so the mark may be missing at first and appear
// with a later update.
bool HasMedals(const HarbixRewardModel& reward) {
    Service<ILexaroMastersService> masters;
    return masters->IsReady() && masters->HasPrizeBoxLexaroMasterCurrencyReward(reward.CommodityKey);
}

// ProcessConfig fills the page, and OnIntroComplete subscribes to the events that keep it current.
// While _isBusy is set, Refresh does nothing, so the page holds still until a running operation
// has answered.
class ExercisePopup final : public PopupContent {
public:
    // Public because a collectable milestone in ExerciseRewardVM calls it too.
    void Collect() { RunOperation(&IExerciseService::Collect); }

private:
    enum class TabStates : int32_t { TASKS, REWARDS };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _tabState, _tabTasks, _tabRewards, _tasks, _rewards, _expiresOn, _progressText,
            _progressTargetPercent, _canCollect, _collectAction, _canBuy, _earnCost, _buyAction, _isBusy);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // Emptied first, so the rows aren't doubled if the config is processed again.
        _tasks.Clear();
        _rewards.Clear();
        _tasks.AddRange(_service->Exercise()->Tasks);
        _rewards.AddRange(_service->Exercise()->Rewards);
        // Raises an ExerciseEvent, but this popup doesn't listen before its intro is complete,
        // hence the direct call of Refresh.
        _service->PostSeen();
        Refresh();
        _progressTargetPercent.Set(0);  // the bar fills when the page has opened
        // The player may have finished a task in a match that is still running.
        Service<ChallengesService>()->RefreshAssignedChallenges();
    }
    void OnEnabled() override { Service<IRewardService>()->EnableHeader("Popups"); }
    void OnDisabled() override { Service<IRewardService>()->DisableHeader(); }
    // Subscribes only now, because an earlier Refresh would move the bar from 0 during the intro.
    // The Refresh below makes up for events that were missed in the meantime and lets the bar
    // fill.
    void OnIntroComplete() override {
        _exerciseEvents =
            DomainEvents::RegisterDomainEventHandler<ExerciseEvent>([this](auto&) { Refresh(); });
        Refresh();
        auto tasks = _service->Exercise()->Tasks;
        // Scrolls to the latest open task. There is none if each task is locked or complete, and
        // then the list stays where it is.
        auto latest = std::ranges::find(
            tasks, ExerciseTaskStates::ACTIVE_LATEST, [](auto& task) { return task->VisualState; });
        auto* view = latest == tasks.end() ? nullptr : _tasks.GetView<ViewModel<>>(*latest);
        if (view) {
            Start(AutoScrollHelper{
                view->node->GetInParents<ScrollRect>(), view->Rect(), AutoScrollAnchorPoint::END}
                    .AutoScroll(/*duration=*/0.2f, /*disableInput=*/false));
        }
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::EXERCISES, /*callback=*/nullptr, /*allowDynamic=*/false);
    }

    // Copies the current exercise into the fields. It is skipped during an operation because a
    // purchase is followed by a collection, and the state between the two shouldn't show;
    // RunOperation calls it again at the end.
    void Refresh() {
        if (_isBusy || IsBeingClosed()) return;
        const ExerciseModel& exercise = *_service->Exercise();
        // A disabled exercise has nothing to show, for example when a hydration finds that its
        // time is over.
        if (exercise.IsDisabled) return Cancel();
        const auto& progress = *exercise.ProgressModel;
        _expiresOn.Set(exercise.TimerModel->ExpireTime());
        _progressText.Set(Concat(progress.Progress, '/', progress.ProgressGoal));
        // The bar has seven equal parts, with a milestone in the middle of each.
        const float reached = (float(progress.Progress) - 0.5f) / ExerciseModel::PROGRESS_MAX;
        // Progress 3 gives 2.5 / 7, about 0.36, the middle of the third part. Progress 0 would
        // give a negative value and is raised to 0. A complete exercise fills the whole bar, where
        // the formula would stop at about 0.93.
        _progressTargetPercent.Set(progress.IsComplete() ? 1 : std::max(0.f, reached));
        _canCollect.Set(exercise.IsPendingComplete());
        // Collecting comes first: the buy button stays away while a reward is waiting, so the two
        // are never offered together.
        _canBuy.Set(exercise.Cost && !exercise.IsPendingComplete());
        // Without a price the old value stays in _earnCost, but _canBuy is false then. Reading the
        // first debit relies on UpdateExercise, which accepts only listings that have one.
        if (exercise.Cost) {
            _earnCost.Set(Make<HarbixCostModel>(
                exercise.Cost->FirstDebit().CommodityKey, exercise.Cost->FirstDebit().Quantity));
        }
    }
    // The common path for collecting and buying: one operation at a time, with the page frozen
    // until the answer.
    void RunOperation(void (IExerciseService::*operation)(Answer<HarbixResponse<>>)) {
        if (_isBusy || !NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
        // Must be set before the call. BuyProgress may answer at once, for example when there is
        // no price, and a flag set afterwards would never be cleared.
        _isBusy.Set(true);
        (_service.Get().Get()->*operation)([self = Weak(this)](HarbixResponse<> response) {
            // The operation may have succeeded although its answer was lost.
            if (!response.IsSuccess()) Service<ILexaroProfileService>()->RefreshInventory();
            // The popup may have been closed while the request was running. The inventory is
            // refreshed above this test because it matters even without the page.
            if (!self) return;
            // Cleared before Refresh, which would otherwise return without doing anything.
            self->_isBusy.Set(false);
            self->Refresh();
        });
    }
    // Asks first: the button appears where "Collect" has just been, so the player may press it by accident.
    void ShowBuyQuestion() {
        auto question = Make<GenericPromptPopup::Config>();
        question->TitleKey = "EXERCISE_BUY";
        question->DescriptionKey = "EXERCISE_BUY_QUESTION";
        question->DescriptionParams =
            CommodityAmount(_earnCost.Value()->CommodityKey, _earnCost.Value()->Quantity);
        // Keeps the price as it was when the question was asked, so that BuyFor can compare it
        // with the current one.
        question->Buttons = {{"EXERCISE_BUY"_text, [self = Weak(this), cost = _service->Exercise()->Cost] {
                                  if (self) self->BuyFor(cost);
                              }}};
        question->OnCancel = [] {};
        Service<IPopupsService>()->OpenPopup(question);
    }
    // `shownCost` is the price to which the player has agreed. If the next milestone has another one now,
    // nothing is bought, and the page shows the new price.
    void BuyFor(const Ref<PurchaseItemModel>& shownCost) {
        // If a task is finished while the question is open and progress goes from 3 to 4, Cost has
        // moved from milestone 4 to milestone 5 and no longer matches. It doesn't match either if
        // the next milestone isn't for sale and Cost is null.
        if (_service->Exercise()->Cost == shownCost) RunOperation(&IExerciseService::BuyProgress);
    }

    Observable<TabStates> _tabState;
    ObservableList<Ref<ExerciseTaskModel>> _tasks;
    ObservableList<Ref<ExerciseRewardModel>> _rewards;
    Observable<std::optional<DateTime>> _expiresOn;
    Observable<Text> _progressText;
    Observable<float> _progressTargetPercent;
    // _isBusy is both the lock for RunOperation and Refresh and a field on the screen.
    Observable<bool> _canCollect, _canBuy, _isBusy;
    Observable<Ref<HarbixCostModel>> _earnCost;
    Observable<Action<>> _tabTasks{[this] { _tabState.Set(TabStates::TASKS); }};
    Observable<Action<>> _tabRewards{[this] { _tabState.Set(TabStates::REWARDS); }};
    Observable<Action<>> _collectAction{[this] { Collect(); }};
    Observable<Action<>> _buyAction{[this] { ShowBuyQuestion(); }};
    Service<IExerciseService> _service;
    Connection _exerciseEvents;
};

// Shows one milestone as it was when the popup opened; it doesn't listen to ExerciseEvent. The
// model in its Config must have a reward to display, because ProcessConfig uses it without a test.
// ExerciseRewardVM checks this before it opens the popup.
class ExerciseRewardPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<ExerciseRewardModel> Model;
        explicit Config(Ref<ExerciseRewardModel> model)
            : PopupConfig("Exercise_RewardPopup", "exercises/shared.ab"), Model(std::move(model)) {}
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rewardSprite, _showLexaroMasterCurrency, _isReached, _index, _chanceTypes);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const ExerciseRewardModel& milestone = *ConfigAs<Config>().Model;
        const auto reward = milestone.DisplayedReward();
        // A single item is named without a number.
        titleString = reward->Quantity > 1 ? CommodityAmount(reward->CommodityKey, reward->Quantity)
                                           : CommodityName(reward->CommodityKey, 1);
        _rewardSprite.Set(milestone.DisplayRewardSprite());
        _showLexaroMasterCurrency.Set(HasMedals(*reward));
        _isReached.Set(milestone.IsReached);
        _index.Set(milestone.Index);
        _chanceTypes.Clear();
        // Only chests have chances to disclose. For other rewards the list stays empty.
        if (reward->Category() == HarbixCategoryEnum::CHESTS) {
            _chanceTypes.AddRange(LootBoxDisclosureModel::Populate(*reward));
        }
    }

    Observable<Ref<AssetConfig>> _rewardSprite;
    Observable<bool> _showLexaroMasterCurrency, _isReached;
    Observable<int> _index;
    ObservableList<Ref<LootBoxDisclosureModel>> _chanceTypes;
};

// The tasks appear one after the other, and so do the milestones.
enum class IntroState : int32_t { HIDDEN, INTRO };
// Each row starts 0.06 after the one before, so index 3 waits 0.18. Tasks count from 0 and
// milestones from 1, so the first milestone starts one step later than the first task.
float IntroDelay(int index) {
    return 0.06f * float(index);
}

// A milestone on the progress bar or in the tab of rewards.
class ExerciseRewardVM final : public ViewModel<ExerciseRewardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _index, _state, _displayReward, _quantity, _hasChallengeReward,
            _challengeReward, _showInfo, _showLexaroMasterCurrency, _introDelay, _introState);
        ViewModel::Fields(binder);
    }
    // Copies the milestone into the fields. A milestone may have no reward to display, and then
    // the quantity is 0 and the sprite null.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const ExerciseRewardModel& milestone = *Model();
        // If the player can't get the milestone's reward, the prize is displayed in its place, not beside it.
        const auto prize = milestone.IsEarnable ? milestone.ChallengeRewardModel : nullptr;
        _index.Set(milestone.Index);
        _state.Set(milestone.VisualState);
        _displayReward.Set(milestone.DisplayRewardSprite());
        _quantity.Set(milestone.DisplayedReward() ? milestone.DisplayedReward()->Quantity : 0);
        _hasChallengeReward.Set(prize != nullptr);
        _challengeReward.Set(prize ? prize->GetBestIcon(prize->Quantity) : nullptr);
        _showLexaroMasterCurrency.Set(milestone.DisplayedReward() && HasMedals(*milestone.DisplayedReward()));
        // Set before the state, so the delay is already known when the state changes to INTRO.
        _introDelay.Set(IntroDelay(milestone.Index));
        _introState.Set(IntroState::INTRO);
    }
    // A press collects if the milestone is collectable and otherwise opens its details. Collect
    // isn't told which milestone was pressed: if 2 and 3 are both waiting and the exercise isn't
    // complete, a press on 3 collects 2 first.
    void ShowInfo() {
        if (Model()->VisualState == ExerciseRewardStates::COLLECT) {
            node->GetInParents<ExercisePopup>()->Collect();
        } else if (Model()->DisplayedReward()) {
            Service<IPopupsService>()->OpenPopup(Make<ExerciseRewardPopup::Config>(Model()));
        }
    }

    Observable<int> _index, _quantity;
    Observable<ExerciseRewardStates> _state;
    Observable<Ref<AssetConfig>> _displayReward, _challengeReward;
    Observable<bool> _hasChallengeReward, _showLexaroMasterCurrency;
    Observable<float> _introDelay;
    Observable<IntroState> _introState;
    Observable<Action<>> _showInfo{[this] { ShowInfo(); }};
};

// A row in the list of tasks. Whether it is expanded is known only here and not in the model, so a
// model update leaves an open row open unless the task can't be expanded any more.
class ExerciseTaskVM final : public ViewModel<ExerciseTaskModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _iconSprite, _titleText, _bodyText, _buttonText, _difficulty, _progressText,
            _progressPercent, _avaliableOn, _visualState, _canExpand, _expandState, _expand, _interact,
            _opponentId, _hasOpponentId, _introDelay, _introState);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const ExerciseTaskModel& task = *Model();
        // A task without a style uses the bundle named "Default".
        _iconSprite.Set(
            Make<AssetConfig>("Icon", Concat("dlc/icons/", task.StyleId.OrIfEmpty("Default"), ".ab")));
        _titleText.Set(task.TitleText);
        _bodyText.Set(task.BodyText);
        _buttonText.Set(task.ButtonText);
        _difficulty.Set(task.Difficulty);
        _opponentId.Set(task.TargetOpponentId);
        // An id of 0 or less means that the task has no particular opponent.
        _hasOpponentId.Set(task.TargetOpponentId > 0);
        _progressText.Set(Concat(task.Progress.Progress, '/', task.Progress.ProgressGoal));
        _progressPercent.Set(task.Progress.Percentage());
        // For a task this is the time when it opens, while the lobby button has a field of the
        // same name for the time when the exercise ends.
        _avaliableOn.Set(task.InitTime);
        _visualState.Set(task.VisualState);
        // Leaves ACTIVE and ACTIVE_LATEST, the states in which the player can work on the task.
        _canExpand.Set(task.VisualState != ExerciseTaskStates::LOCKED &&
            task.VisualState != ExerciseTaskStates::COMPLETE);
        // Closes a row whose task is completed while it is open. The expand action couldn't close
        // it by itself in a meaningful way, as it tests _canExpand first.
        if (!_canExpand) _expandState.Set(false);
        _introDelay.Set(IntroDelay(task.Index));
        _introState.Set(IntroState::INTRO);
    }
    void OnInteract() {
        // Kept in a local variable because the popup that holds this row is destroyed before the
        // link is followed.
        const Text link = Model()->DeepLink;
        if (link.Empty() || !_canExpand) return;
        // A link that contains "GAME", in capitals, leaves the lobby's popups behind, so they are
        // all closed. Other links close only the exercise popup and keep what lies beneath it.
        const bool leadsToGame = link.View().find("GAME") != std::string::npos;
        if (leadsToGame) {
            Service<IPopupsService>()->DestroyAllPopups();
        } else {
            node->GetInParents<ExercisePopup>()->DestroyPopup();
        }
        // Comes last, so that a popup opened by the link isn't closed along with the others.
        FollowTaskLink(link, "EXERCISE_TASK", "EXERCISE_TASK");
    }

    Observable<Ref<AssetConfig>> _iconSprite;
    Observable<Text> _titleText, _bodyText, _buttonText, _progressText;
    Observable<ChallengeTier> _difficulty;
    Observable<float> _progressPercent;
    Observable<std::optional<DateTime>> _avaliableOn;
    Observable<ExerciseTaskStates> _visualState;
    Observable<int> _opponentId;
    Observable<bool> _canExpand, _expandState, _hasOpponentId;
    Observable<float> _introDelay;
    Observable<IntroState> _introState;
    // Toggles the row. For a locked or completed task the result is false whatever the state was.
    Observable<Action<>> _expand{[this] { _expandState.Set(_canExpand && !_expandState); }};
    Observable<Action<>> _interact{[this] { OnInteract(); }};
};

// The button in the lobby that opens the exercise.
class ExerciseButtonVM final : public ViewModel<ExerciseModel> {
public:
    // What the button can look like. LOCKED comes from the player's level and not from the
    // exercise, so it has no counterpart in StateOf.
    enum class VisualStates : int32_t { LOCKED, COMPLETE_UPCOMING, COLLECT, ACTIVE, NEW, DISABLED };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _interact, _progressPercent, _progressText, _unlockLevel, _avaliableOn, _reward,
            _visualState);
        ViewModel::Fields(binder);
    }
    // Binds again on each event because the event may bring another model object than the one
    // bound now. The direct Bind supplies the first model without waiting for an event.
    void OnStarted() override {
        _exerciseEvents = DomainEvents::RegisterDomainEventHandler<ExerciseEvent>(
            [this](auto& event) { Bind(event.Model); });
        Bind(Service<IExerciseService>()->Exercise());
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const ExerciseModel& exercise = *Model();
        _progressPercent.Set(exercise.ProgressModel->Percentage());
        _progressText.Set(
            Concat(exercise.ProgressModel->Progress, '/', exercise.ProgressModel->ProgressGoal));
        _avaliableOn.Set(exercise.TimerModel->ExpireTime());
        _unlockLevel.Set(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::EXERCISES));
        _reward.Set(exercise.NextReward()->DisplayRewardSprite());
        const bool isLocked = Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::EXERCISES);
        // The level lock goes before the state of the exercise, so a locked player never sees NEW
        // or COLLECT.
        _visualState.Set(isLocked ? VisualStates::LOCKED : StateOf(exercise));
    }
    static VisualStates StateOf(const ExerciseModel& exercise) {
        switch (exercise.VisualState) {
            case ExerciseStates::DISABLED: return VisualStates::DISABLED;
            case ExerciseStates::ACTIVE_NEW: return VisualStates::NEW;
            case ExerciseStates::ACTIVE: return VisualStates::ACTIVE;
            case ExerciseStates::ACTIVE_COLLECT: return VisualStates::COLLECT;
            // Covers COMPLETE, EXPIRED and UPCOMING, between which the button makes no difference.
            // A state added to ExerciseStates would end up here too unless it gets its own case.
            default: return VisualStates::COMPLETE_UPCOMING;
        }
    }
    // On a locked button a press only checks a trigger and opens nothing.
    void OnInteract() {
        if (_visualState == VisualStates::LOCKED) {
            Service<ITriggerService>()->CheckTrigger(Triggers::ClickLockedExercises);
            return;
        }
        Service<IPopupsService> popups;
        // Ignores the press while a popup is open or loading, so pressing twice quickly doesn't
        // ask for the page twice.
        if (!popups->IsPopupOpen() && !popups->IsLoadingAnyPopup()) {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_EXERCISES);
        }
    }

    Observable<Action<>> _interact{[this] { OnInteract(); }};
    Observable<float> _progressPercent;
    Observable<Text> _progressText;
    Observable<int> _unlockLevel;
    Observable<std::optional<DateTime>> _avaliableOn;
    Observable<Ref<AssetConfig>> _reward;
    Observable<VisualStates> _visualState;
    Connection _exerciseEvents;
};
// Repeats the values of VisualStates, so a change to the enum has to be made here as well.
ENUM_NAMES(ExerciseButtonVM::VisualStates, LOCKED, COMPLETE_UPCOMING, COLLECT, ACTIVE, NEW, DISABLED)

}

// Called through the parts of ExercisesFeature. A new view class in this file has to be added to
// the list.
void RegisterExercises() {
    REGISTER_PARTS(ExerciseButtonVM, ExercisePopup, ExerciseRewardPopup, ExerciseRewardVM, ExerciseTaskVM);
}

}
