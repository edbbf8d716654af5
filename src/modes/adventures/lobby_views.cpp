// Registers the feature, with the view models of its lobby and of its card in the lists of games.
#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "framework/assets/time_format.h"
#include "framework/shell/shared_views.h"
#include "metagame/api/profile_service.h"
#include "metagame/progression/feature_popups.h"
#include "modes/adventures/adventures_service.h"
#include "modes/adventures/board_views.h"
#include "modes/adventures/popups.h"
#include "modes/adventures/register.h"
#include "modes/api/records/settings.h"
#include "sdk/care/api/customer_care.h"

namespace Lexaro {

namespace {

// An adventure that isn't loaded takes the general key instead of its own name. The text is
// localized at the call, so it must be fetched again after a change of language.
Text TitleOf(const AdventuresTreeClimbModel& adventure) {
    return LocalizableString(adventure.IsLoaded ? adventure.Name : Text("ADVENTURES_TITLE"), adventure.Name)
        .Localize();
}

// Shows the lobby from two models: its own, and the climb model behind the controller, which holds
// the name, the run and the dates. OnTreeClimbModelChange raises the lobby model too, so one
// OnModelUpdate covers both.
class AdventuresLobbyVM final : public ViewModel<AdventuresLobbyModel, AdventuresLobbyController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _lobbyState, _name, _background, _levelRun, _endsOn, _startsOn, _alertSpotData,
            _canNotify, _stages, _firstRewards, _lastRewards, _level, _play, _locale, _languageButton,
            _infoButton, _rewardsButton, _notifyButton, _nextRun);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto* lobby = Controller().Get();
        _level.Set(Model()->LevelDisplay);
        _play.Set(PairOf(lobby->Play->PlayModel, lobby->Play.Get()));
        _languageButton.Set({lobby, &AdventuresLobbyController::OpenLanguagePopup});
        _infoButton.Set({lobby, &AdventuresLobbyController::OpenInfoPopup});
        _rewardsButton.Set({lobby, &AdventuresLobbyController::OpenRewardsPopup});
        _nextRun.Set({&lobby->Climb, &AdventuresTreeclimbController::Sync});
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& adventure = *Controller()->Climb.Model;
        _name.Set(TitleOf(adventure));
        _background.Set(Controller()->Climb.Background());
        _levelRun.Set(adventure.CurrentRun);
        _endsOn.Set(adventure.ExpireTime());
        _startsOn.Set(adventure.InitTime());
        _alertSpotData.Set(adventure.AlertSpotData);
        _canNotify.Set(Service<IPushNotificationService>()->CanAskForPush());
        _locale.Set(Service<ILexaroProfileService>()->PrimaryLanguage());
        _lobbyState.Set(Model()->LobbyState);
        // The left list gets the extra item when the count is odd: 5 rewards give (5 + 1) / 2 = 3
        // on the left and 2 on the right, 4 give 2 and 2. With none, both lists are empty.
        const auto middle = adventure.Rewards.begin() + (std::ssize(adventure.Rewards) + 1) / 2;
        UpdateList(_firstRewards, {adventure.Rewards.begin(), middle});
        UpdateList(_lastRewards, {middle, adventure.Rewards.end()});
        UpdateList(_stages, Model()->Stages);
    }
    // M is deduced from the list alone, because type_identity_t takes the vector out of the
    // deduction. That is what lets OnModelUpdate pass a pair of iterators in braces.
    template <class M>
    static void UpdateList(ObservableList<M>& list, const std::vector<std::type_identity_t<M>>& models) {
        // Model changes that don't touch a list, such as a change of language, come through here
        // as well. They must not clear and refill its items.
        if (std::ranges::equal(list, models)) return;
        list.Clear();
        list.AddRange(models);
    }

    Observable<AdventuresLobbyState> _lobbyState{AdventuresLobbyState::NO_TREECLIMB};
    Observable<Text> _name;
    Observable<Ref<AssetConfig>> _background;
    Observable<int> _levelRun;
    Observable<DateTime> _endsOn, _startsOn;
    Observable<Ref<DynamicContentInfoModel>> _alertSpotData;
    Observable<bool> _canNotify;
    ObservableList<Ref<AdventuresStageModel>> _stages;
    // Shown to the left and to the right of the current stage.
    ObservableList<Ref<AdventuresRewardsItemModel>> _firstRewards, _lastRewards;
    Observable<Ref<AdventuresLevelModel>> _level;
    Observable<Ref<IModelControllerPair>> _play;
    Observable<GameLocale> _locale;  // in which new levels are played
    Observable<Action<>> _languageButton, _infoButton, _rewardsButton, _nextRun;
    Observable<Action<>> _notifyButton{[] { Service<IPushNotificationService>()->PromptForPushOrOptions(); }};
};

class AdventuresLevelVM final : public ViewModel<AdventuresLevelModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _level, _difficulty, _ready, _progressed);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The event is separate from the level, because UpdateLevel also sets the level when the
        // lobby is merely placed. CountUpLevels raises the event when a level is counted up.
        ObservableEventAdapter::Bind(_progressed, Model()->LevelUpdate);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _level.Set(Model()->Level);
        _difficulty.Set(Model()->DifficultyLevel);
        _ready.Set(Model()->Ready);
    }

    Observable<int> _level;
    Observable<AdventuresDifficulty> _difficulty;
    Observable<bool> _ready;
    ObservableEvent _progressed;
};

// ---- A stage, with a stone for each of its levels ----

struct AdventuresStoneModel : ModelBase {
    // Relative to the stage's CurrentLevel: lower levels are WON, higher ones AHEAD. When the
    // whole stage has been won, no stone is CURRENT.
    enum class States : int32_t { AHEAD = 0, CURRENT = 1, WON = 2 };
    int Level = 0;
    States State{};
};

class AdventuresStoneVM final : public ViewModel<AdventuresStoneModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _level, _state);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _level.Set(Model()->Level);
        _state.Set(Model()->State);
    }

    Observable<int> _level;
    Observable<AdventuresStoneModel::States> _state;
};

// Turns one stage into a row of stones. Binding decides which stones there are; an update then
// only changes their states and the progress, so the stones stay in place while levels are counted
// up.
class AdventuresStageVM final : public ViewModel<AdventuresStageModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _isShown, _stageProgress, _progressionString, _stones, _rewards, _stageButtonAction);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // StageCount covers all steps of the adventure, claimed ones too, so the second of five
        // stages reads 2/5 even when the first is no longer in the lobby's list.
        _progressionString.Set(Concat(Model()->Step->Stage, '/', Model()->StageCount));
        _rewards.Clear();
        _rewards.AddRange(Model()->Step->Rewards);
        const int firstLevel = Model()->StageFirstLevel();
        const int lastLevel = Model()->StageLastLevel();
        // StagesOf makes a new model for the same stage at each rebuild, so the stones are
        // compared by level. For levels 6 to 10, the first stone must have level 6 and there must
        // be 10 - 6 + 1 = 5 stones.
        const bool isSameStage = _stones.Count() > 0 && _stones[0]->Level == firstLevel &&
            _stones.Count() == lastLevel - firstLevel + 1;
        if (isSameStage) return;  // new stones would show their ticks again
        _stones.Clear();
        for (int level = firstLevel; level <= lastLevel; ++level) {
            auto stone = Make<AdventuresStoneModel>();
            stone->Level = level;
            _stones.Add(stone);
        }
    }
    void OnModelUpdate() override {
        using enum AdventuresStoneModel::States;
        ViewModel::OnModelUpdate();
        const int level = Model()->CurrentLevel();
        // At least 1, so that a stage with a single level doesn't divide by zero. Such a stage
        // goes straight from 0 to 1.
        const int gaps = std::max(1, _stones.Count() - 1);
        _isShown.Set(Model()->IsShown);
        // Five stones for levels 6 to 10 have 4 gaps, so level 8 gives 2 / 4 = 0.5. Level 11, with
        // which the stage is complete, would give 5 / 4 and is capped at 1.
        _stageProgress.Set(std::min(1.f, float(level - Model()->StageFirstLevel()) / float(gaps)));
        for (auto stone : _stones) {
            if (stone->Level == level) {
                stone->State = CURRENT;
            } else {
                stone->State = stone->Level < level ? WON : AHEAD;
            }
            stone->RaiseChange();
        }
    }

    Observable<bool> _isShown;
    Observable<float> _stageProgress;  // 0 at the first stone, 1 at the last
    Observable<Text> _progressionString;
    ObservableList<Ref<AdventuresStoneModel>> _stones;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true};
    // A stage's view model has no controller, so the click goes to the lobby through the service.
    // OpenRewardsPopup ignores it while a tutorial or a hint is shown.
    Observable<Action<>> _stageButtonAction{[] { GetAdventuresService()->Lobby->OpenRewardsPopup(); }};
};

// ---- Hearts, and the buttons to play ----

class AdventuresCurrencyBinder final : public ObservableBehaviour {
    // Tells how to read _endsOn: with UNLIMITED it is the time of the charm, with NEXT_HEART that
    // of the next heart. With FULL the date is set all the same, so the screen must go by _shown.
    enum class HeartsDisplay : int32_t { FULL = 0, NEXT_HEART = 1, UNLIMITED = 2 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _amount, _endsOn, _shown, _tooltipParams);
    }
    void OnEnabled() override {
        _updateConnection =
            DomainEvents::RegisterDomainEventHandler<AdventuresCurrencyUpdated>([this](auto&) { Update(); });
        // Makes up for changes of the hearts that were missed while this was disabled and not
        // listening.
        Update();
    }
    void OnDisabled() override { _updateConnection = {}; }
    void Update() {
        auto& hearts = *GetAdventuresService()->Hearts.Model;
        // Null when there is no timer for unlimited hearts. A timer takes precedence over the
        // count, even when the hearts are full.
        auto charm = GetAdventuresService()->Hearts.UnlimitedHeartsTimer();
        _amount.Set(hearts.CurrentAmount);
        _endsOn.Set(charm ? charm->GetTime() : hearts.NextGeneratedDateTime);
        const HeartsDisplay withoutCharm = hearts.IsFull() ? HeartsDisplay::FULL : HeartsDisplay::NEXT_HEART;
        _shown.Set(charm ? HeartsDisplay::UNLIMITED : withoutCharm);
        _tooltipParams.Set({FormatTime(hearts.RefreshInterval, TimeRangeDisplay::SHORT_WITHOUT_ZEROES),
            Concat(hearts.MaxAmount)});
    }

    Observable<int> _amount;
    Observable<DateTime> _endsOn;
    Observable<HeartsDisplay> _shown;
    Observable<std::vector<Text>> _tooltipParams;
    Connection _updateConnection;
};

class AdventuresPlayVM final : public ViewModel<AdventuresPlayModel, AdventuresPlayController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _canPlay, _canBuyHearts, _entryCost, _isRewardedVideoAvailable, _hasPendingGame,
            _playButton, _playWithGems, _watchRewardedVideo);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // Hearts aren't part of the play model, so their changes must trigger the update as well,
        // or the buttons would stay as they were until the next model change.
        _heartsConnection = DomainEvents::RegisterDomainEventHandler<AdventuresCurrencyUpdated>(
            [this](auto&) { OnModelUpdate(); });
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        // Released with the model, since OnModelUpdate reads Model() and must not run when none is
        // bound.
        _heartsConnection = {};
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Must be set first, as the next two lines read it: gems and videos are offered only if
        // the player can't play. A begun game can be continued whatever CanPlay says about the
        // hearts.
        _canPlay.Set(Model()->HasPendingGame || GetAdventuresService()->Hearts.CanPlay());
        _canBuyHearts.Set(!_canPlay && Model()->CanBuyHearts);
        _isRewardedVideoAvailable.Set(!_canPlay && Model()->IsRewardedVideoAvailable);
        _entryCost.Set(Model()->EntryCost);
        _hasPendingGame.Set(Model()->HasPendingGame);
    }

    Observable<bool> _canPlay, _canBuyHearts, _isRewardedVideoAvailable, _hasPendingGame;
    Observable<Text> _entryCost;
    // These actions ask for Controller() at the click, because none is bound yet when the fields
    // are initialized.
    Observable<Action<>> _playButton{[this] { Controller()->Play(); }};
    Observable<Action<>> _playWithGems{[this] { Controller()->PurchaseGemBypass(); }};
    Observable<Action<>> _watchRewardedVideo{[this] { Controller()->PurchaseRewardedBypass(); }};
    Connection _heartsConnection;
};

// ---- The card in the lists of games ----

class AdventuresGameCardVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _eventName, _eventEnd, _currentLevel, _nameAndLevel, _logo, _reward);
    }
    void OnEnabled() override {
        _changeConnection = SubscribeTo<LobbyEventChangedEvent>([this] { Update(); });
        Update();
    }
    void OnDisabled() override { _changeConnection = {}; }
    void Update() {
        auto& adventure = *GetAdventuresService()->Climb.Model;
        // Without a loaded adventure the card keeps the values it has until a later event or the
        // next time it is enabled.
        if (!adventure.IsLoaded) return;
        auto step = adventure.FindCurrentReward();
        auto reward = adventure.GetRepresentativeReward();
        auto& logo = adventure.LogoModel->LogoSprite;
        _eventName.Set(TitleOf(adventure));
        _eventEnd.Set(adventure.ExpireTime());
        // With no further reward to reach, the adventure's last level is shown instead.
        _currentLevel.Set(step ? step->Level : adventure.LevelCount);
        _nameAndLevel.Set({_eventName.Value(), Concat(_currentLevel.Value())});
        _reward.Set(reward ? reward->GetHeaderIcon() : nullptr);
        _logo.Set(logo.IsValid() ? Make<AssetConfig>(logo.assetName, logo.assetBundleName) : nullptr);
    }

    Observable<Text> _eventName;
    Observable<DateTime> _eventEnd;
    Observable<int> _currentLevel;  // the level that brings the next reward
    Observable<std::vector<Text>> _nameAndLevel;
    Observable<Ref<AssetConfig>> _logo, _reward;
    Connection _changeConnection;
};

}

static void RegisterAdventuresServices() {
    auto service = Make<AdventuresService>();
    CommonServiceFactory::Register<IAdventuresService>(service);
    Service<IFeatureCoordinator>()->SetFeatureService(FeatureName::ADVENTURES, service,
        {.IsOn = Settings::AdventuresEnabled, .Name = "adventures", .Lock = FeatureLocks::ADVENTURES});
    RegisterAdventuresBoard();

    Service<GlobalPopupManager> router;
    router->AddPopup(NavigationViews::POPUP_ADVENTURES_LOBBY, [](auto&) -> Ref<PopupConfig> {
        // Decided each time the popup is asked for, so a feature unlocked meanwhile opens at the
        // next try. The locked popup is used only if the config is enabled; otherwise the lobby's
        // own config answers.
        if (auto locked = LockedFeaturePopupContent::ConfigIfLocked(FeatureLocks::ADVENTURES);
            locked && GetAdventuresService()->IsConfigEnabled()) {
            return locked;
        }
        return GetAdventuresService()->GetLobbyPopupConfig();
    });
    router->AddPopup(
        NavigationViews::POPUP_ADVENTURES_BOOST_INFO, [](auto&) { return AdventuresNotice::BoostInfo(); });
    Service<GameCardKinds> kinds;
    // HasActiveEvent decides whether the card is available, and LobbyEventChangedEvent is the
    // signal to look again. ClaimRewards raises this event too, which also updates the values in
    // AdventuresGameCardVM.
    kinds->AddSingleCardKind({.kind = GameCardTemplates::ADVENTURES,
        .section = HomeLobbyCards::ADVENTURES,
        .isAvailable = [] { return GetAdventuresService()->HasActiveEvent(); },
        .subscribe = SubscribeTo<LobbyEventChangedEvent>});
    kinds->AddHandler(GameCardTemplates::ADVENTURES,
        [](auto&) { GetAdventuresService()->OpenLobby(AdventuresEntrance::GameCard); });
}

static void RegisterAdventures() {
    Assets::RegisterData<AdventuresDLCData>("AdventuresDLCData");
    REGISTER_PARTS(AdventuresLobbyVM, AdventuresLevelVM, AdventuresStageVM, AdventuresStoneVM,
        AdventuresCurrencyBinder, AdventuresPlayVM, AdventuresGameCardVM);
    RegisterAdventuresPopups();
    RegisterAdventuresBoardViews();
}

// The link names the same popup that RegisterAdventuresServices gives to the router, so a player
// who comes by a link meets the same check for a locked feature.
const Feature AdventuresFeature{
    .parts = RegisterAdventures,
    .services = RegisterAdventuresServices,
    .popups = NameAdventuresPopups,
    .start = {{StartStage::LATE, Initialize<FeatureName::ADVENTURES>}},
    .links = {{TopLevelRoute::ADVENTURES_LOBBY, NavigationViews::POPUP_ADVENTURES_LOBBY}},
};

}
