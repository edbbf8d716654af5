// Quests on the screen: the lobby's panel with a card for each, and their popups.
#pragma once
#include "app/lobby/lobby_panel.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"

namespace Lexaro {

using QuestList = ObservableList<Ref<QuestModel>>;

class QuestVM : public ViewModel<QuestModel> {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    void ShowMilestone(const QuestMilestoneModel& milestone);  // in place of the whole quest's goal and prize

    Service<IQuestService> _quests;
    Observable<bool> _progressComplete;  // there is something to collect

private:
    enum class PrizeStates : int32_t { NONE = 0, ONE = 1, SEVERAL = 2 };

    Observable<Text> _displayTitle, _displayDescription, _displayButton, _displayIndex;
    Observable<Ref<AssetConfig>> _logoStatic, _logoAnimated, _backgroundPrefab, _reward, _lobbyBg;
    Observable<bool> _hasDisplayIcon, _hasBackgroundPrefab, _hasReward;
    Observable<int> _rewardQuantity, _opponentId;
    Observable<PrizeStates> _prizeState;
    ObservableList<Ref<HarbixRewardModel>> _rewards{true, true};
    Observable<std::optional<DateTime>> _timerOn;
    Observable<bool> _hasEnd;
    Observable<float> _progressPercent;
    Observable<Text> _progressLabel;
    Observable<int> _difficulty, _visualState;
    Observable<bool> _isEnabled, _hasOpponentId;
};

// Leads to its quest's popup. One that no list gives a quest shows the main one.
class QuestButtonVM final : public QuestVM {
    enum class BannerStates : int32_t { NOPOINTS = 0, PROGRESS = 1, COMPLETE = 2 };

    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    void Navigate();
    void Collect();

    Observable<BannerStates> _bannerState;
    Observable<bool> _isCollected;
    Observable<Action<>> _buttonAction{{this, &QuestButtonVM::Navigate}},
        _collect{{this, &QuestButtonVM::Collect}};
    bool _isCollecting = false;
    Connection _following;
};

// The place beside the button for a new game: the first quest while there is one, then the duels.
class QuestsFeatureLockComponent final : public ObservableBehaviour {
    enum class VisualStates : int32_t { LOADING = 0, DUELS_LOCKED = 1, DUELS = 2, QUESTS = 3 };

    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override { _following.Clear(); }
    void Update();

    Observable<VisualStates> _state;
    Observable<bool> _isComplete;  // the quest
    Observable<Action<>> _openQuest{[this] { Service<IQuestService>()->Navigate(_quest); }};
    Ref<QuestModel> _quest;
    Connections _following;
};

// One task of a quest.
class QuestItemVM final : public QuestVM {
    static constexpr float BUSY_SECONDS = 2;

    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void Navigate();

    // the rows of a popup come one after another, the first time
    Observable<bool> _canExpand, _fade, _isShown;
    Observable<Action<>> _buttonAction{{this, &QuestItemVM::Navigate}};
    TickerTimeout _busy;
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

// The quest of a popup, with its milestones and the button that collects, or leads to where it is done.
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
    Observable<float> _milestonePercent;  // of a bar on which each stands in the middle of an equal share
    Observable<int> _milestoneComplete;
    ObservableList<Ref<QuestMilestoneModel>> _milestones;
    RoutineHandle _filling;
    Observable<Action<>> _buttonAction{{this, &QuestListVM::Claim}};
};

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

    QuestList _items{true, true};
    std::vector<Ref<QuestModel>> _shown;
    Observable<bool> _isEmpty;
    Connection _following;
};

// ---- Popups ----

class QuestPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        explicit Config(Ref<QuestModel> quest);  // with the layout that suits it
        const Ref<QuestModel> Quest;
    };
    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { EnableHeader(true); }
    void OnDisabled() override { EnableHeader(false); }
    void EnableHeader(bool value);

    bool _headerEnabled = false;
    Observable<Ref<QuestModel>> _parent;
    QuestList _items{true, true};
    Connection _following;
};

// For rules: one step is missing for the main quest's prize; or only that there is such a quest.
class QuestReminderPopupContent final : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        const bool Asks;  // for notices
        explicit Config(const char* name, bool asks = false)
            : DynamicGamePopupConfig(name, "quest/default.ab"), Asks(asks) {}
    };
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { Ask(); }
    void Ask();
    void AllowNotices();

    Observable<Ref<AssetConfig>> _reward;
    Observable<Text> _rewardName;
    Observable<bool> _asksForNotices;
    Observable<Action<>> _allowNotices{{this, &QuestReminderPopupContent::AllowNotices}};
};

// Whichever way the player closes it, the quest goes on.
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
