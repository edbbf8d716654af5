#include "metagame/challenges/quest_views.h"

#include "engine/parts.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/challenges/quest_service.h"
#include "modes/api/duels_service.h"
#include "modes/api/lobby_event.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/care/api/customer_care.h"

namespace Lexaro {

namespace {

struct QuestAnalyticsEvent : AnalyticsEvent {
    explicit QuestAnalyticsEvent(Text id) : Id(std::move(id)) {}
    const Text Id;

    Text GetAnalyticsEventName() const override { return "questview"; }
    Value::Map ToEventSpec() const override { return {{"id", Id}}; }
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), Id}; }
    bool TrackMarketing() const override { return true; }
};

constexpr double ROW_SECONDS = 0.2;
// After these delays, the tasks begin to appear and the bar begins to fill when the player opens a quest for
// the first time.
constexpr double TasksDelaySeconds = 0.3, BarDelaySeconds = 2.3;

Ref<AssetConfig> PictureOrNull(const AssetConfig& asset) {
    return asset.IsValid() ? Make<AssetConfig>(asset) : nullptr;
}

// Every Set starts the asset's animation again, so an unchanged asset isn't set.
void ShowIfChanged(Observable<Ref<AssetConfig>>& shown, const AssetConfig& asset) {
    if (!shown.Value() || !shown.Value()->Equals(asset)) shown.Set(PictureOrNull(asset));
}

}

// ---- Common to all views of a quest ----

void QuestVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _displayTitle, _displayDescription, _displayButton, _displayIndex, _logoStatic,
        _logoAnimated, _backgroundPrefab, _reward, _lobbyBg, _hasDisplayIcon, _hasBackgroundPrefab,
        _hasReward, _rewardQuantity, _prizeState, _rewards, _opponentId, _hasOpponentId, _timerOn, _hasEnd,
        _progressPercent, _progressLabel, _progressComplete, _difficulty, _visualState, _isEnabled);
    ViewModel::Fields(binder);
}

void QuestVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    const QuestModel& quest = *Model();
    _displayTitle.Set(quest.DisplayTitle);
    _displayDescription.Set(quest.DisplayDescription);
    _displayButton.Set(quest.DisplayButton);
    _displayIndex.Set(Concat(quest.DisplayIndex));
    _difficulty.Set(int(quest.Difficulty));
    _hasDisplayIcon.Set(quest.HasIcon());
    if (quest.HasIcon()) {
        _logoStatic.Set(PictureOrNull(quest.LogoModel->LogoSprite));
        ShowIfChanged(_logoAnimated, quest.LogoModel->LogoAnimatedPrefab);
    }
    ShowIfChanged(_backgroundPrefab, quest.BackgroundPrefab);
    _hasBackgroundPrefab.Set(quest.BackgroundPrefab.IsValid());
    _lobbyBg.Set(PictureOrNull(quest.LobbyBg));
    _hasReward.Set(quest.Reward.IsValid());
    _reward.Set(PictureOrNull(quest.Reward));
    _rewardQuantity.Set(quest.HarbixRewardModel ? quest.HarbixRewardModel->Quantity : 0);
    PrizeStates prizes = PrizeStates::NONE;
    if (quest.Rewards.size() > 1) {
        prizes = PrizeStates::SEVERAL;
    } else if (quest.Reward.IsValid()) {
        prizes = PrizeStates::ONE;
    }
    _prizeState.Set(prizes);
    _rewards.Clear(false);
    _rewards.AddRange(quest.Rewards);
    _opponentId.Set(quest.TargetOpponentId);
    _hasOpponentId.Set(quest.TargetOpponentId > 0);

    _progressPercent.Set(quest.ProgressModel->Percentage());
    _progressLabel.Set(quest.ProgressLabel());
    _progressComplete.Set(quest.RewardState());
    _visualState.Set(int(quest.VisualState()));
    _isEnabled.Set(quest.VisualState() == QuestModel::VisualStates::ENABLED);
    // The timer also runs for a completed quest, because its reward must be collected in time.
    _timerOn.Set(quest.HasExpired() ? std::nullopt : quest.TimerModel->ExpireTime());
    _hasEnd.Set(_timerOn.Value().has_value());
}

void QuestVM::ShowMilestone(const QuestMilestoneModel& milestone) {
    _displayTitle.Set(milestone.Title);
    _reward.Set(PictureOrNull(milestone.Reward));
    _rewardQuantity.Set(milestone.Quantity);
    _prizeState.Set(PrizeStates::ONE);
    const int progress = Model()->ProgressModel->Progress;
    _progressLabel.Set(Concat(progress, '/', milestone.Value));
    _progressPercent.Set(std::min(float(progress) / float(std::max(milestone.Value, 1)), 1.f));
}

// ---- The button in the home lobby ----

void QuestsFeatureLockComponent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _isComplete, _openQuest);
}

void QuestsFeatureLockComponent::OnEnabled() {
    _stateChanges += DomainEvents::RegisterDomainEventHandler<QuestEvent>([this](auto&) { UpdateState(); });
    _stateChanges +=
        DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>([this](auto&) { UpdateState(); });
    _stateChanges +=
        DomainEvents::RegisterDomainEventHandler<DuelsUpdatedEvent>([this](auto&) { UpdateState(); });
    UpdateState();
}

void QuestsFeatureLockComponent::UpdateState() {
    using enum VisualStates;
    Service<IQuestService> quests;
    const auto allQuests = quests->GetQuests();
    const auto first = std::ranges::find_if(
        allQuests, [](auto& quest) { return quest->EnableHomeButton && !quest->HasExpired(); });
    _quest = first == allQuests.end() ? nullptr : *first;
    _isComplete.Set(_quest && _quest->RewardState());
    const auto* duels =
        dynamic_cast<ILobbyEvent*>(CommonServiceFactory::GetService<IDuelsLeaderboardService>().Get());
    if (quests->Busy()) {
        _state.Set(LOADING);
    } else if (_quest) {
        _state.Set(QUESTS);
    } else if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        // The classic game has no duels. LOADING hides the button.
        _state.Set(LOADING);
    } else if (Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::DUELS)) {
        _state.Set(DUELS_LOCKED);
    } else {
        _state.Set(duels && duels->ExistsModel() ? DUELS : LOADING);
    }
}

// ---- A quest's card ----

void QuestButtonVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _bannerState, _isCollected, _buttonAction, _collect);
    QuestVM::Fields(binder);
}

void QuestButtonVM::OnStarted() {
    if (HasModel()) return;
    Bind(_quests->GetQuest());
    _questChanges =
        DomainEvents::RegisterDomainEventHandler<QuestEvent>([this](auto&) { Bind(_quests->GetQuest()); });
}

void QuestButtonVM::OnModelUpdate() {
    QuestVM::OnModelUpdate();
    // Until the quest is complete, the card shows one of its milestones: the last one whose reward can be
    // collected, or the next one to reach.
    auto milestone = Model()->LastCollectableMilestone();
    const size_t next = size_t(Model()->MilestoneComplete());
    if (!milestone && next < Model()->Milestones.size()) milestone = Model()->Milestones[next];
    if (milestone && !Model()->ProgressModel->IsComplete()) ShowMilestone(*milestone);
    using enum BannerStates;
    BannerStates banner = NOPOINTS;
    if (Model()->ProgressModel->IsComplete()) {
        banner = COMPLETE;
    } else if (Model()->ProgressModel->Progress != 0) {
        banner = PROGRESS;
    }
    _bannerState.Set(banner);
    _isCollected.Set(Model()->IsDisabled);
    if (_isCollected) _progressComplete.Set(false);
}

void QuestButtonVM::Navigate() {
    if (!_isCollected) _quests->Navigate(Model());
}

void QuestButtonVM::Collect() {
    if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    if (std::exchange(_isCollecting, true)) return;
    _quests->Claim(Model(), [self = Weak(this)] {
        if (self) self->_isCollecting = false;
    });
}

// ---- A task of a quest ----

void QuestItemVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _canExpand, _fade, _isShown, _buttonAction);
    QuestVM::Fields(binder);
}

void QuestItemVM::OnModelUpdate() {
    QuestVM::OnModelUpdate();
    _fade.Set(Model()->ProgressModel->IsComplete());
    _canExpand.Set(!_fade.Value());
    if (!Model()->IsIntroSeen) {
        // When the player opens the quest for the first time, the tasks appear one after another.
        const double delay = TasksDelaySeconds + ROW_SECONDS * Model()->DisplayIndex;
        _introTimer = TickerTimeout(delay, [this] { _isShown.Set(true); });
    } else if (!_introTimer) {
        _isShown.Set(true);
    }
    _quests->PostViewEvent(Model());
}

void QuestItemVM::Navigate() {
    if (_busyTimer || !_canExpand.Value() || Model()->DeepLink.Empty()) return;
    _busyTimer = TickerTimeout(BUSY_SECONDS, [] {});
    const Ref<QuestModel> task = Model();
    Service<IPopupsService>()->DestroyAllPopups();
    Service<IQuestService>()->Navigate(task);
}

// ---- A milestone ----

void QuestMilestoneVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _reward, _hasReward, _label, _index, _quantity, _state);
    ViewModel::Fields(binder);
}

void QuestMilestoneVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    const QuestMilestoneModel& milestone = *Model();
    _reward.Set(PictureOrNull(milestone.Reward));
    _hasReward.Set(milestone.HasReward());
    _quantity.Set(milestone.Quantity);
    _label.Set(milestone.Value);
    _index.Set(milestone.Index);
    using enum VisualStates;
    auto choose = [&](VisualStates open, VisualStates complete, VisualStates collected) {
        if (milestone.IsCollected) return collected;
        return milestone.IsComplete ? complete : open;
    };
    _state.Set(milestone.HasReward() ? choose(REWARD, REWARD_COMPLETE, REWARD_COLLECTED)
                                     : choose(EMPTY, EMPTY_COMPLETE, EMPTY_COLLECTED));
}

// ---- The quest in a popup ----

void QuestListVM::Describe(PartFields& f) {
    PART_FIELDS(f, QuestListVM, _dataSource, _popup);
}

void QuestListVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isBusy, _milestonePercent, _milestoneComplete, _milestones, _buttonAction);
    QuestVM::Fields(binder);
}

void QuestListVM::OnStarted() {
    _dataSource.BindModel([this](const Ref<Object>& quest) { Bind(quest); });
}

// How far the bar with the milestones is filled, from 0 to 1. The bar has an equal share for each milestone,
// and the milestone stands in the middle of its share.
static float MilestoneFill(const QuestModel& quest) {
    const auto& milestones = quest.Milestones;
    const size_t reached = size_t(quest.MilestoneComplete());
    if (reached == milestones.size()) return 1;
    const int previousGoal = reached ? milestones[reached - 1]->Value : 0;
    const float stepFraction = float(quest.ProgressModel->Progress - previousGoal) /
        float(std::max(milestones[reached]->Value - previousGoal, 1));
    const float filledShares = reached ? float(reached) - 0.5f + stepFraction : stepFraction / 2;
    return filledShares / float(milestones.size());
}

void QuestListVM::OnModelUpdate() {
    QuestVM::OnModelUpdate();
    _milestones.CleanAndAddRange(Model()->Milestones);
    _milestoneComplete.Set(Model()->MilestoneComplete());
    if (!Model()->IsIntroSeen) {
        _fillRoutine = Start(FillMilestones());
    } else if (!_fillRoutine.IsRunning()) {
        _milestonePercent.Set(MilestoneFill(*Model()));
    }
    _quests->PostViewEvent(Model());
}

// When the player opens the quest for the first time, the bar stays empty until the tasks have appeared, and
// then fills up from milestone to milestone.
Routine QuestListVM::FillMilestones() {
    const float targetFill = MilestoneFill(*Model());
    const float step = 1 / float(std::max<size_t>(Model()->Milestones.size(), 1));
    _milestonePercent.Set(0);
    co_await Seconds(BarDelaySeconds);
    for (float fill = step / 2; fill < targetFill; fill += step) {
        _milestonePercent.Set(fill);
        co_await Seconds(ROW_SECONDS);
    }
    _milestonePercent.Set(targetFill);
}

void QuestListVM::Claim() {
    if (_isBusy.Value() || !Model()) return;
    if (Model()->RewardState()) {
        _isBusy.Set(true);
        return _quests->Claim(Model(), [self = Weak(this)] {
            if (self) self->_isBusy.Set(false);
        });
    }
    const Text link = Model()->DeepLink;
    _popup->DestroyPopup();
    // During a match there is no need to go anywhere: the player is playing already.
    if (link.Empty() || Service<INavigationService>()->CurrentScene() == NavigationRoute::GAME) return;
    FollowTaskLink(link, "QUEST", "ENTER_QUEST");
}

// ---- The quest panel in the lobby ----

void QuestsPanelVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _items, _isEmpty);
}

void QuestsPanelVM::OnStarted() {
    _questChanges = DomainEvents::RegisterDomainEventHandler<QuestEvent>([this](auto&) { Refresh(); });
    Refresh();
}

void QuestsPanelVM::OnNavigationShow() {
    Refresh(/*isNewVisit=*/true);
    Service<ChallengesService>()->RefreshAllChallengesFromServer();
}

// While the panel stays open, a collected quest keeps its place. Otherwise the other cards would move, and
// the player's next click could hit the wrong one.
void QuestsPanelVM::Refresh(bool isNewVisit) {
    auto quests = Service<IQuestService>()->GetQuests();
    std::ranges::stable_sort(quests, {}, [](auto& quest) { return quest->Priority; });
    for (size_t place = 0; !isNewVisit && place < _shownQuests.size(); ++place) {
        const bool isCollected = _shownQuests[place]->IsDisabled && !_shownQuests[place]->HasExpired();
        if (isCollected) {
            quests.insert(
                quests.begin() + std::min(std::ssize(quests), ptrdiff_t(place)), _shownQuests[place]);
        }
    }
    _isEmpty.Set(quests.empty() && !Service<IQuestService>()->Busy());
    const bool isUnchanged = std::exchange(_shownQuests, quests) == quests;
    if (isUnchanged) return;
    _items.Clear(false);
    _items.AddRange(quests);
}

// ---- Popups ----

static const char* LayoutOf(const QuestModel& quest) {
    switch (quest.DisplayMode) {
        case ChallengeDisplayStyle::LIST: return "Quest_Popup_List";
        case ChallengeDisplayStyle::MILESTONES: return "Quest_Popup_Milestone";
        case ChallengeDisplayStyle::PROGRESS: return "Quest_Popup_Progress";
        default: return "Quest_Popup";
    }
}

QuestPopupContent::Config::Config(Ref<QuestModel> quest)
    : PopupConfig(LayoutOf(*quest), "quest/shared.ab"), Quest(std::move(quest)) {}

void QuestPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _parent, _items);
    PopupContent::Fields(binder);
}

// Shows the header with the player's currencies above this popup, because collected rewards fly there.
void QuestPopupContent::EnableHeader(bool value) {
    auto rewards = CommonServiceFactory::GetServiceIfExists<IRewardService>();
    if (!rewards) return;
    const bool hasChanged = std::exchange(_isHeaderEnabled, value) != value;
    if (hasChanged) rewards->UpdateHeaderState(value);
}

void QuestPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    const Ref<QuestModel> quest = ConfigAs<Config>().Quest;
    _parent.Set(quest);
    _items.AddRange(quest->Children);
    Service<IIngameBadgesService>()->AddSeen(QUEST_BADGE_CATEGORY, quest->Id);
    Service<IDataEventService>()->Publish(QuestAnalyticsEvent(quest->ChallengeId));
    _questChanges = DomainEvents::RegisterDomainEventHandler<QuestEvent>([this, quest](auto&) {
        // The quest has been collected, or its time is over.
        if (quest->IsDisabled && !IsBeingClosed()) Cancel();
    });
    // The server tells of the progress in a match only when the match is over.
    Service<ChallengesService>()->RefreshAssignedChallenges();
}

void QuestReminderPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _reward, _rewardName, _asksForNotices, _allowNotices);
    PopupContent::Fields(binder);
}

void QuestReminderPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    const auto quest = Service<IQuestService>()->GetQuest();
    if (!quest) {
        // The popup is still being set up, so it is closed in the next frame.
        After(0, [this] { Cancel(); });
        return;
    }
    _reward.Set(PictureOrNull(quest->Reward));
    if (auto& reward = quest->HarbixRewardModel) {
        const bool isOne = reward->Quantity == 1;
        _rewardName.Set(isOne ? InSentence(CommodityName(reward->CommodityKey, 1))
                              : CommodityAmount(reward->CommodityKey, reward->Quantity));
    }
    UpdateNoticeOffer();
}

void QuestReminderPopupContent::UpdateNoticeOffer() {
    _asksForNotices.Set(popupConfig && ConfigAs<Config>().AsksForNotices &&
        Service<IPushNotificationService>()->CanAskForPush());
}

void QuestReminderPopupContent::AllowNotices() {
    Service<IPushNotificationService>()->PromptForPushOrOptions();
    UpdateNoticeOffer();
}

void QuestReminderPopupContent::OnOutroAfterAcceptComplete() {
    if (auto quest = Service<IQuestService>()->GetQuest()) Service<IQuestService>()->Navigate(quest);
}

void QuestExtensionPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _reward, _logoStatic);
    PopupContent::Fields(binder);
}

void QuestExtensionPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    const QuestModel& quest = *ConfigAs<Config>().Quest;
    _reward.Set(PictureOrNull(quest.Reward));
    _logoStatic.Set(PictureOrNull(quest.LogoModel->LogoSprite));
}

void QuestExtensionPopupContent::OnClose() {
    PopupContent::OnClose();
    const Ref<QuestModel> quest = ConfigAs<Config>().Quest;
    Answer<> showQuest = [quest] {
        if (Service<IQuestService> quests; quests->HasQuest(quest->Id)) quests->Navigate(quest);
    };
    // Claiming an expired quest extends it. If it has been extended in the meantime, `showQuest` isn't passed
    // on. Like every Answer that is dropped, it is then called in the next frame.
    if (quest->HasExpired()) Service<IQuestService>()->Claim(quest, std::move(showQuest));
}

}
