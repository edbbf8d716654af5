// The views of quests: the page of the lobby with a card for each quest, and the popups.
#pragma once
#include "app/lobby/lobby_panel.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"

namespace Lexaro {

using QuestList = ObservableList<Ref<QuestModel>>;

// The base class of everything that shows a quest or a task.
class QuestVM : public ViewModel<QuestModel> {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    void ShowMilestone(const QuestMilestoneModel& milestone);  // instead of the quest's own goal and reward

    Service<IQuestService> _quests;
    Observable<bool> _progressComplete;  // the player can collect something

private:
    enum class PrizeStates : int32_t { NONE = 0, ONE = 1, SEVERAL = 2 };

    Observable<Text> _displayTitle, _displayDescription, _displayButton, _displayIndex;
    Observable<Ref<AssetConfig>> _logoStatic, _logoAnimated, _backgroundPrefab, _reward, _lobbyBg;
    Observable<bool> _hasDisplayIcon, _hasBackgroundPrefab, _hasReward;
    Observable<int> _rewardQuantity, _opponentId;
    Observable<PrizeStates> _prizeState;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<std::optional<DateTime>> _timerOn;
    Observable<bool> _hasEnd;
    Observable<float> _progressPercent;
    Observable<Text> _progressLabel;
    Observable<int> _difficulty, _visualState;
    Observable<bool> _isEnabled, _hasOpponentId;
};

// The card of a quest. A tap opens the quest's popup. A card that isn't in a list shows the main quest.
class QuestButtonVM final : public QuestVM {
    enum class BannerStates : int32_t { NOPOINTS = 0, PROGRESS = 1, COMPLETE = 2 };

    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    void Navigate();
    void Collect();

    Observable<BannerStates> _bannerState;
    Observable<bool> _isCollected;
    Observable<Action<>> _buttonAction{{this, &QuestButtonVM::Navigate}};
    Observable<Action<>> _collect{{this, &QuestButtonVM::Collect}};
    bool _isCollecting = false;
    Connection _questChanges;
};

// Fills the place beside the button for a new game: with a new player's first quest, and later with duels.
class QuestsFeatureLockComponent final : public ObservableBehaviour {
    enum class VisualStates : int32_t { LOADING = 0, DUELS_LOCKED = 1, DUELS = 2, QUESTS = 3 };

    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override { _stateChanges.Clear(); }
    void UpdateState();

    Observable<VisualStates> _state;
    Observable<bool> _isComplete;  // the quest's reward can be collected
    Observable<Action<>> _openQuest{[this] { Service<IQuestService>()->Navigate(_quest); }};
    Ref<QuestModel> _quest;
    Connections _stateChanges;
};

// A task in the popup of a quest.
class QuestItemVM final : public QuestVM {
    static constexpr float BUSY_SECONDS = 2;

    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void Navigate();

    // When the player opens the popup for the first time, _isShown lets the tasks appear one after another.
    Observable<bool> _canExpand, _fade, _isShown;
    Observable<Action<>> _buttonAction{{this, &QuestItemVM::Navigate}};
    TickerTimeout _busyTimer, _introTimer;
};

class QuestMilestoneVM final : public ViewModel<QuestMilestoneModel> {
    enum class VisualStates : int32_t {
        EMPTY,
        EMPTY_COMPLETE,
        EMPTY_COLLECTED,
        REWARD,
        REWARD_COMPLETE,
        REWARD_COLLECTED
    };

    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Ref<AssetConfig>> _reward;
    Observable<bool> _hasReward;
    Observable<int> _label, _index, _quantity;
    Observable<VisualStates> _state;
};

// The quest in a popup, with its milestones. The button collects the rewards that the player has earned. If
// there are none, it leads to the place where the player can make progress.
class QuestListVM final : public QuestVM {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    Routine FillMilestones();
    void Claim();

    ObserverOf<ObservableValue> _dataSource;
    Weak<PopupContent> _popup;

    Observable<bool> _isBusy;
    Observable<float> _milestonePercent;  // how far the bar with the milestones is filled, 0 to 1
    Observable<int> _milestoneComplete;
    ObservableList<Ref<QuestMilestoneModel>> _milestones;
    RoutineHandle _fillRoutine;
    Observable<Action<>> _buttonAction{{this, &QuestListVM::Claim}};
};

// The page of the lobby with a card for each quest.
class QuestsPanelVM final : public ObservableBehaviour, public ILobbyPanel {
public:
    void OnNavigationUpdated(const Ref<NavigationModel>&) override {}
    void OnNavigationShow() override;
    void OnNavigationHide() override {}
    void OnNavigationShowComplete() override {}

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void Refresh(bool isNewVisit = false);

    QuestList _items{/*disableSorting=*/true, /*disableEquals=*/true};
    std::vector<Ref<QuestModel>> _shownQuests;
    Observable<bool> _isEmpty;
    Connection _questChanges;
};

// ---- Popups ----

class QuestPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        explicit Config(Ref<QuestModel> quest);  // chooses the layout by the quest's DisplayMode
        const Ref<QuestModel> Quest;
    };
    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { EnableHeader(true); }
    void OnDisabled() override { EnableHeader(false); }
    void EnableHeader(bool value);

    bool _isHeaderEnabled = false;
    Observable<Ref<QuestModel>> _parent;
    QuestList _items{/*disableSorting=*/true, /*disableEquals=*/true};
    Connection _questChanges;
};

// A popup that the server's rules can open. It reminds the player of the main quest, or tells that only one
// step is missing.
class QuestReminderPopupContent final : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        const bool AsksForNotices;  // whether to ask for permission to send notifications
        explicit Config(const char* name, bool asksForNotices = false)
            : DynamicGamePopupConfig(name, "quest/default.ab"), AsksForNotices(asksForNotices) {}
    };
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { UpdateNoticeOffer(); }
    void UpdateNoticeOffer();
    void AllowNotices();

    Observable<Ref<AssetConfig>> _reward;
    Observable<Text> _rewardName;
    Observable<bool> _asksForNotices;
    Observable<Action<>> _allowNotices{{this, &QuestReminderPopupContent::AllowNotices}};
};

// Tells the player that a quest has expired, and that there is more time for it. However the player closes
// the popup, the quest is then extended.
class QuestExtensionPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        explicit Config(Ref<QuestModel> quest)
            : PopupConfig("Quest_Extension_Popup", "quest/default.ab"), Quest(std::move(quest)) {}
        const Ref<QuestModel> Quest;
    };
    void ProcessConfig() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    Observable<Ref<AssetConfig>> _reward, _logoStatic;
};

}
