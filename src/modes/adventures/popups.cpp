/*
 * Holds the popups of the adventures mode, from the lobby to the offers after a lost level, with
 * the configs that open them. A config names an asset and its archive and carries the data and
 * callbacks. The popup reads them in ProcessConfig, copies them into observable fields for the
 * screen, and reports back through the callbacks or the adventures service. Popups can vanish
 * without a click, so several of them clean up in Settle or OnDestroyed, too.
 * RegisterAdventuresPopups makes the classes known by name.
 */
#include "modes/adventures/popups.h"

#include "engine/input.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/collections/pack_mania.h"
#include "modes/adventures/adventures_service.h"
#include "modes/adventures/language_popup.h"
#include "modes/adventures/register.h"
#include "modes/api/arena_service.h"
#include "platform/foundation/api/ledger.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

namespace {

// "welcomepopup" becomes "popups/adventures/welcomepopup.ab".
Text PopupArchive(std::string_view name) {
    return Concat("popups/adventures/", name, ".ab");
}

// ---- Notices ----

struct NoticeConfig : DynamicGamePopupConfig {
    Action<> OnClosed;  // leads the player off the board
    NoticeConfig(Text asset, std::string_view archive, Action<> onClosed = nullptr)
        : DynamicGamePopupConfig(std::move(asset), PopupArchive(archive)), OnClosed(std::move(onClosed)) {
        UnloadBanner = true;
    }
};

// Shows a message. With a `_closeTimeout`, it closes by itself after that many seconds.
class AdventuresNoticePopup final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, AdventuresNoticePopup, _closeTimeout);
    }

private:
    // Counts down to zero and accepts once: from 1 second with frames of 0.5, the second tick
    // closes the popup, and later ticks return at the first line. If the player is already closing
    // it, the countdown doesn't accept again.
    void OnTick() override {
        if (_closeTimeout <= 0) return;
        _closeTimeout -= Frame::Delta();
        if (_closeTimeout <= 0 && !IsBeingClosed()) Accept();
    }
    // Both ways of closing have to run OnClosed, or the player would stay on the board.
    void Cancel() override { Accept(); }
    void Accept() override {
        // Taking the callback out of the config makes sure that it runs once at most. As a local
        // variable it also stays valid when DestroyAllPopups removes this popup, and no member is
        // used after that call.
        const auto onClosed = std::exchange(ConfigAs<NoticeConfig>().OnClosed, nullptr);
        if (!onClosed) return PopupContent::Accept();
        // A removed popup fades out over what follows. If it closed, the board would flash up before the map.
        Service<IPopupsService>()->DestroyAllPopups();
        onClosed();
    }

    // Zero or less means that the popup waits for the player.
    float _closeTimeout = 0;
};

// ---- The lobby ----

class LobbyPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _lobby);
        PopupContent::Fields(binder);
    }
    // The controller is told which popup it is open in before the screen gets its model. Settle
    // compares against that popup later.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _controller = GetAdventuresService()->Lobby;
        _controller->LobbyOpened(*this);
        _lobby.Set(PairOf(_controller->Model, _controller.Get()));
        GetAdventuresService()->EventSeen();
    }
    void OnIntroComplete() override {
        Service<IMinigameMusic>()->PlayIntro();
        _controller->OnIntroComplete();
    }
    // While rewards are being claimed, the popup can't be cancelled. Otherwise the controller is
    // closed first, then the popup, and at last the navigation goes back a step.
    void Cancel() override {
        if (_controller->IsClaiming()) return;
        _controller->CloseLobby();
        PopupContent::Cancel();
        Service<INavigationService>()->BackNavigate();
    }
    // Covers a lobby that goes away without Cancel. The controller is shared, so it is closed only
    // if it still belongs to this popup and not to another one. It is null if ProcessConfig hasn't
    // run.
    void Settle() override {
        if (_controller && _controller->IsOpenIn(*this)) _controller->CloseLobby();
    }
    // Tied to the destruction and not to Cancel, so the outro also plays when something else
    // removes the lobby.
    void OnDestroyed() override { Service<IMinigameMusic>()->PlayOutro(); }

    Ref<AdventuresLobbyController> _controller;
    Observable<Ref<IModelControllerPair>> _lobby;
};

// Hands the list from the config to the screen unchanged. The state of a single item is worked out
// in AdventuresRewardsItemVM.
class RewardsPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rewards);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _rewards.AddRange(ConfigAs<AdventuresRewardsPopup::Config>().Rewards);
    }

    ObservableList<Ref<AdventuresRewardsItemModel>> _rewards;
};

// Stage and level are set when the model is bound, while the state and the rewards are worked out
// again with each update, because a claim changes them.
class AdventuresRewardsItemVM final : public ViewModel<AdventuresRewardsItemModel> {
    enum class RewardState : int32_t { UNDEFINED = 0, NORMAL = 1, CLAIMED = 2, BIG = 3 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _stage, _level, _rewardState, _rewards);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _stage.Set(Model()->Stage);
        _level.Set(Model()->Level);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const RewardState usualState = Model()->Claimed ? RewardState::CLAIMED : RewardState::NORMAL;
        // The last item stays BIG even after it has been claimed.
        _rewardState.Set(Model()->IsLastOne ? RewardState::BIG : usualState);
        // Updates can come repeatedly, and without this the rewards would pile up.
        _rewards.Clear();
        // The extra Pack Mania rewards are listed before the item's own, and only as long as the
        // item is unclaimed.
        if (!Model()->Claimed) {
            _rewards.AddRange(
                Service<ICollectionsService>()->PackMania().GenerateRewardModels(GameMode::ADVENTURE));
        }
        _rewards.AddRange(Model()->Rewards);
    }

    Observable<int> _stage, _level;
    Observable<RewardState> _rewardState;
    // Without sorting, the rewards keep the order in which OnModelUpdate adds them.
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true};
};

// Shows the final progress and the number of the run just as the config gives them.
class EventOverStatsPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _progressModel, _currentRun);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<AdventuresEventOverStatsPopup::Config>();
        _progressModel.Set(config.ProgressModel);
        _currentRun.Set(config.CurrentRun);
    }

    Observable<Ref<ProgressModel>> _progressModel;
    Observable<int> _currentRun;
};

// ---- Before a level ----

class LevelIntroPopup final : public PopupContent {
    using Config = AdventuresLevelIntroPopup::Config;
    // In seconds. A click or a key closes the popup sooner, because the board shows the goals, too.
    static constexpr double POPUP_DURATION = 2.5;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _numLevel, _targetScore, _turns, _difficulty, _finishLine, _hasScore, _background, _logo);
        PopupContent::Fields(binder);
    }
    // Fills the fields once from the adventure. If it has no valid logo, `_logo` stays unset.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& adventure = *ConfigAs<Config>().Adventure;
        _numLevel.Set(adventure.CurrentLevel());
        _difficulty.Set(adventure.Difficulty);
        ShowGoals(adventure.CurrentWinningCondition);
        _background.Set(ConfigAs<Config>().Background);
        if (adventure.LogoModel && adventure.LogoModel->LogoSprite.IsValid()) {
            _logo.Set(Make<AssetConfig>(adventure.LogoModel->LogoSprite));
        }
        // With `|=` the flag can only go from false to true, so a later event of another kind
        // doesn't undo it.
        _boardStateConnection = DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
            [this](auto& event) { _isBoardLoaded |= event.IsLoadingFinished(); });
    }
    // If the player has already begun the level, its game has the goals, and only the turns left count.
    void ShowGoals(const AdventuresWinningConditions& goals) {
        // No game is found if the level hasn't been started. The goals then come from the
        // adventure's winning condition.
        const auto game =
            Service<IGameDataService>()->GetGameById(GetAdventuresService()->Lobby->PendingGameId());
        if (game) {
            // With a limit of 20 turns and 7 of them taken, the popup shows 13.
            _turns.Set(GetParcelOrFail<TurnLimitDataParcel>(game->Data)->TurnLimit -
                GetParcelOrFail<GameRulesDataParcel>(game->Data)->TurnCount());
            _targetScore.Set(GetParcelOrFail<TargetScoreDataParcel>(game->Data)->TargetScore);
            const auto conditions = GetParcelOrFail<WinningConditionsDataParcel>(game->Data);
            // The conditions are bit flags, so the finish line can be set along with others. A
            // result other than 0 becomes true.
            _finishLine.Set(int(conditions->TargetConditions) & int(WinningCondition::FINISH_LINE));
        } else {
            _turns.Set(goals.MovementsCount);
            _targetScore.Set(goals.ScoreGoal);
            _finishLine.Set(goals.FinishLine);
        }
        // Has to follow both branches, since either of them sets the target. A target of 0 means
        // that the level has no score goal.
        _hasScore.Set(_targetScore > 0);
    }
    void OnIntroComplete() override { ConfigAs<Config>().IntroCompletedCallback(); }
    void Settle() override {
        // A link has removed the popup before the board was loaded.
        if (!_isBoardLoaded) GetAdventuresService()->Lobby->StopAwaitingLevel();
    }
    void OnTick() override {
        // A press moves the clock to its end and is thereby remembered. If it comes after 0.8
        // seconds and the board isn't ready, the time stays at 2.5 or more, and the popup closes
        // as soon as the board is there.
        _shownSeconds = Input::WasAnythingPressed() ? POPUP_DURATION : _shownSeconds + Frame::Delta();
        // A loaded board isn't enough: while the navigation is still busy, the popup keeps
        // covering the change of screens.
        const bool isBoardShown = _isBoardLoaded && !Service<INavigationService>()->IsBusy();
        if (_shownSeconds >= POPUP_DURATION && isBoardShown && !IsBeingClosed()) Accept();
    }

    Observable<int> _numLevel, _targetScore, _turns;
    Observable<AdventuresDifficulty> _difficulty;
    Observable<bool> _finishLine, _hasScore;
    Observable<Ref<AssetConfig>> _background, _logo;
    double _shownSeconds = 0;
    bool _isBoardLoaded = false;
    Connection _boardStateConnection;
};

// ---- After a level that wasn't won ----

// The fields with which a popup shows an AdventuresShortfall, and what else counts before another try: how hard
// the level is, and how much time the adventure leaves.
class ShortfallFields {
public:
    // The owning popup calls this in its ProcessConfig. A score of 80 with a target of 100 gives
    // the label "80/100" and counts as missing, while 100 of 100 doesn't.
    void Show(const AdventuresShortfall& shortfall) {
        _hasScoreGoal.Set(shortfall.TargetScore > 0);
        _missingScore.Set(shortfall.CurrentScore < shortfall.TargetScore);
        _scoreProgressionLabel.Set(Concat(shortfall.CurrentScore, '/', shortfall.TargetScore));
        _hasFinishLineGoal.Set(shortfall.HasFinishLine);
        // A remaining path of 0 means that the finish line isn't what the player lacks.
        _missingFinishLine.Set(shortfall.ShortestFinishLinePathLength > 0);
        // A path of 3 is shown as 3, one of 120 as 99.
        _shortestPathLength.Set(std::min(shortfall.ShortestFinishLinePathLength, MaxShownPathLength));
        auto& adventure = *GetAdventuresService()->Climb.Model;
        _difficulty.Set(adventure.Difficulty);
        _endsOn.Set(adventure.ExpireTime());
    }
    // This class is no popup itself, so its owner has to call this from its own Fields, or the
    // screen wouldn't get these values.
    void Fields(ObservableBinder& binder) {
        SCREEN_FIELDS(binder, _hasScoreGoal, _missingScore, _scoreProgressionLabel, _hasFinishLineGoal,
            _missingFinishLine, _shortestPathLength, _difficulty, _endsOn);
    }

private:
    // The popups show longer ways as this one, too, and also a finish line that can't be reached.
    static constexpr int MaxShownPathLength = 99;

    Observable<bool> _hasScoreGoal, _missingScore, _hasFinishLineGoal, _missingFinishLine;
    Observable<Text> _scoreProgressionLabel;
    Observable<int> _shortestPathLength;
    Observable<AdventuresDifficulty> _difficulty;
    Observable<DateTime> _endsOn;
};

// Offers to continue a level that is about to be lost. The base class handles the offers, while
// this class adds what is missing for the win, the question before giving up and the data for the
// events.
class KeepGoingPopup final : public IncrementalRoundExtensionPopupContent {
    using Config = AdventuresKeepGoingPopup::AdventuresConfig;

    void Fields(ObservableBinder& binder) override {
        _shortfall.Fields(binder);
        SCREEN_FIELDS(binder, _isUnlimitedCharmActive, _showExitConfirmation);
        IncrementalRoundExtensionPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        // The fields are filled before the base class processes the config, so that whatever it
        // starts there finds them ready.
        _shortfall.Show(ConfigAs<Config>().Shortfall);
        _isUnlimitedCharmActive.Set(GetAdventuresService()->Hearts.AreUnlimited());
        // The exit button goes straight to the question, whereas Cancel first checks whether there
        // are offers at all.
        _onCancelPopup.Set({this, &KeepGoingPopup::OnExitKeepGoing});
        IncrementalRoundExtensionPopupContent::ProcessConfig();
    }
    void OnIntroComplete() override {
        IncrementalRoundExtensionPopupContent::OnIntroComplete();
        LaunchAdventuresFtue(FtueSequences::ADVENTURES_KEEPGOING);
    }
    void OnProductsReceived(const Products& listings) override {
        IncrementalRoundExtensionPopupContent::OnProductsReceived(listings);
        // Set after the call to the base class. If that call cancels because there is nothing to
        // sell, Cancel still sees false and closes the popup without a question.
        _hasOffers = true;
    }
    // With offers on screen, cancelling is the player's choice and has to be confirmed. Without
    // them there is nothing to turn down.
    void Cancel() override {
        if (_hasOffers) {
            OnExitKeepGoing();
        } else {
            IncrementalRoundExtensionPopupContent::Cancel();
        }
    }
    // The first click only shows what giving up costs, unless the player's hearts are unlimited.
    void OnExitKeepGoing() {
        // The first call sets the flag, and the second finds it set and really cancels. With
        // unlimited hearts, the first one cancels already.
        if (_showExitConfirmation || _isUnlimitedCharmActive) {
            IncrementalRoundExtensionPopupContent::Cancel();
        } else {
            _showExitConfirmation.Set(true);
        }
    }

    // Needs a game with an adventure parcel. The constructor of the config has read the same
    // parcel, so a game without one fails there first.
    const AdventureDataParcel& LevelData() const {
        return *GetParcelOrFail<AdventureDataParcel>(ConfigAs<Config>().GameDetailDto->Data);
    }
    Text ScreenName() const override { return "Adventure"; }
    Text GetAdsPlacement() const override { return AdsPlacement::ROUND_EXTENSION_REWARDED_ADVENTURES; }
    // The level's number is turned into text, because the map holds only texts.
    OrderedMap<Text, Text> VideoDetails() const override {
        return {{"adv_level_id", LevelData().LevelId}, {"adv_level_order", Concat(LevelData().Level)}};
    }
    // Read from the adventure at each call, so an event that expires while the popup is open is
    // noticed.
    bool IsEventRunning() const override { return !GetAdventuresService()->Climb.Model->IsExpired(); }
    // Ties the purchase to the adventure by its key, and to the stage and level within it, so that
    // the entry in the ledger can be traced to the place where it was made.
    void SetInstrumentationData(TransactionInstrumentationData& data) const override {
        data.ReferenceId = LevelData().TreeClimbKey;
        data.ReferenceType = LexaroReferenceTypes::AdventuresReference;
        data.LedgerEntryType = LexaroLedgerEntryTypes::ExtendGame;
        data.TransactionData.Set("reference_subtype_key", ScreenName());
        data.TransactionData.Set("reference_subtype_2_key", Concat(LevelData().StageNumber));
        data.TransactionData.Set("reference_subtype_3", Concat(LevelData().Level));
    }
    void PublishOfferEvent(RoundExtensionEventName eventName, const PurchaseItemModel& listing) override {
        // Only impressions are published here. Other events of the base class end at this line.
        if (eventName != RoundExtensionEventName::IMPRESSION) return;
        RoundExtensionEvent event(GameType::LEXARO, GameMode::ADVENTURE);
        event.EventName = eventName;
        // The tier is the number of the retry, not a price level.
        event.TierId = LevelData().RetryNumber;
        event.StorefrontListingId = listing.ListingId;
        event.BoostType = "";
        event.RoomId = "";
        Service<IDataEventService>()->Publish(event);
    }

    ShortfallFields _shortfall;
    // False until there is something to sell. If nothing is, the base class calls Cancel to close the popup.
    bool _hasOffers = false;
    Observable<bool> _isUnlimitedCharmActive, _showExitConfirmation;
};

// Offers another try at the lost level. Play, a purchase of hearts and the back key all end in
// Leave, and the matching callback runs after the popup has faded out.
class TryAgainPopup final : public PopupContent {
    using Config = AdventuresTryAgainPopup::Config;

    void Fields(ObservableBinder& binder) override {
        _shortfall.Fields(binder);
        SCREEN_FIELDS(binder, _play, _internetAvailable);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // The back key closes the popup all the same.
        PopupSkeleton->DisableCloseFromBlackout = true;
        _shortfall.Show(ConfigAs<Config>().Shortfall);
        auto play = GetAdventuresService()->Lobby->Play;
        // The play controller is shared with the lobby, so its callback has to be set anew here.
        // Both a plain click on play and a successful purchase then arrive at Accept.
        play->Init({this, &TryAgainPopup::Accept}, /*hasPendingGame=*/false);
        _play.Set(PairOf(play->PlayModel, play.Get()));
        // The handler below reports only later events, so the present state has to be read once.
        _internetAvailable.Set(NetworkHealthHelper::IsInternetReachable());
        _networkConnection = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
            [this](auto& health) { _internetAvailable.Set(health.IsReachable()); });
        _headerHold.SetHeld(true);
    }
    void Accept() override { Leave(/*retries=*/true); }
    void Cancel() override { Leave(/*retries=*/false); }
    void Leave(bool retries) {
        // A purchase can succeed while the popup is already closing. Its call to Accept is ignored
        // then, so a cancel doesn't turn into a retry.
        if (IsBeingClosed()) return;
        // Released at once and not at the end of the fade-out.
        _headerHold.SetHeld(false);
        if (retries) {
            PopupContent::Accept();
        } else {
            PopupContent::Cancel();
        }
    }
    // Waiting for the end of the outro keeps the next screen from starting under a popup that is
    // still visible. Which of the two callbacks runs depends on the choice made in Leave.
    void OnOutroAfterAcceptComplete() override { ConfigAs<Config>().RetryCallback(); }
    void OnOutroAfterCancelComplete() override { ConfigAs<Config>().CancelCallback(); }
    // Needed if the popup is destroyed without Leave. After Leave, it only sets the same value
    // again.
    void OnDestroyed() override { _headerHold.SetHeld(false); }

    ShortfallFields _shortfall;
    Observable<Ref<IModelControllerPair>> _play;
    Observable<bool> _internetAvailable{true};
    CurrencyHeaderHold _headerHold;
    Connection _networkConnection;
};

}

// ---- Configs ----

Ref<PopupConfig> AdventuresLobbyPopupConfig() {
    // The lobby uses NoticeConfig just for its asset, archive and banner setting. LobbyPopup
    // doesn't read OnClosed, so a callback passed here would have no effect.
    return Make<NoticeConfig>("AdventuresLobbyPopupContent", "adventureslobbypopup");
}

Ref<PopupConfig> AdventuresNotice::Welcome() {
    return Make<NoticeConfig>("WelcomePopupContent", "welcomepopup");
}
Ref<PopupConfig> AdventuresNotice::HowToPlay() {
    return Make<NoticeConfig>("HowToPlayPopupContent", "howtoplaypopup");
}
Ref<PopupConfig> AdventuresNotice::BoostInfo() {
    return Make<NoticeConfig>("AdventuresBoostInfo", "adventuresboostinfopopup");
}
// Its asset lies in the archive of the lobby, not in one of its own.
Ref<PopupConfig> AdventuresNotice::StageComplete() {
    return Make<NoticeConfig>("AdventuresStageCompletePopupContent", "adventureslobbypopup");
}
Ref<PopupConfig> AdventuresNotice::SoClose() {
    return Make<NoticeConfig>("SoClosePopupContent", "soclosepopup");
}
// With a callback, closing the notice removes all popups and then calls it. The notices above have
// none and simply close.
Ref<PopupConfig> AdventuresNotice::LevelWon(Action<> onClosed) {
    return Make<NoticeConfig>(
        "AdventuresMatchSummaryPopupContent", "adventuresmatchsummarypopup", std::move(onClosed));
}
Ref<PopupConfig> AdventuresNotice::EventOver(Action<> onClosed) {
    return Make<NoticeConfig>("EventOverPopupContent", "eventoverpopup", std::move(onClosed));
}

AdventuresLevelIntroPopup::Config::Config(
    Ref<AdventuresTreeClimbModel> adventure, Ref<AssetConfig> background, Action<> onIntroCompleted)
    : PopupConfig("LevelIntroPopupContent", PopupArchive("levelintropopup")),
      Adventure(std::move(adventure)),
      Background(std::move(background)),
      IntroCompletedCallback(std::move(onIntroCompleted)) {
    // This config doesn't derive from NoticeConfig, so it has to ask for the unloading itself.
    UnloadBanner = true;
}

AdventuresRewardsPopup::Config::Config(std::vector<Ref<AdventuresRewardsItemModel>> rewards)
    : PopupConfig("AdventuresRewardsPopupContent", PopupArchive("adventuresrewardspopup")),
      Rewards(std::move(rewards)) {}

AdventuresEventOverStatsPopup::Config::Config(int currentRun, Ref<::Harbix::ProgressModel> progress)
    : PopupConfig("EventOverStatsPopupContent", PopupArchive("eventoverstatspopup")),
      CurrentRun(currentRun),
      ProgressModel(std::move(progress)) {
    UnloadBanner = true;
}

// Both callbacks have to be set, because the popup calls them without a check.
AdventuresTryAgainPopup::Config::Config(AdventuresShortfall shortfall, Action<> onRetry, Action<> onCancel)
    : PopupConfig("TryAgainPopupContent", PopupArchive("tryagainpopup")),
      Shortfall(shortfall),
      RetryCallback(std::move(onRetry)),
      CancelCallback(std::move(onCancel)) {
    UnloadBanner = true;
}

// The number of extensions bought so far comes from the game itself, so it carries over when the
// popup opens again for the same game. The prices come from the settings.
AdventuresKeepGoingPopup::AdventuresConfig::AdventuresConfig(
    const Ref<::Lexaro::GameDetailDto>& game, AdventuresShortfall shortfall)
    : IncrementalRoundExtensionConfig("KeepGoingPopupContent", PopupArchive("keepgoingpopup"),
          GetParcelOrFail<AdventureDataParcel>(game->Data)->PurchasedExtensions,
          Settings::AdventuresExtensionPrices()),
      Shortfall(shortfall) {
    StoreFrontContext = StoreFrontContexts::AdventuresRoundExtension;
    SetStoreFront(::Lexaro::GameType::LEXARO, game);
}

// Gives two popups the names by which content rules refer to them. The one for "how to play" opens
// the tutorial asset, not the one from AdventuresNotice::HowToPlay. The configs are made once,
// here, and carry no callback.
void NameAdventuresPopups() {
    Service<IDynamicContentRuleService> rules;
    rules->RegisterGamePopup("InfoPopupAdventuresHowToPlay",
        Make<DynamicGamePopupConfig>("TutorialPopupContent", PopupArchive("tutorialpopup")));
    rules->RegisterGamePopup("InfoPopupAdventuresBoostInfo",
        Make<NoticeConfig>("AdventuresBoostInfo", "adventuresboostinfopopup"));
}

// The names given as strings differ from the class names, as with LobbyPopup and
// "AdventuresLobbyPopup". Renaming a class therefore doesn't change the name under which it is
// found.
void RegisterAdventuresPopups() {
    REGISTER_PARTS(AdventuresNoticePopup);
    Parts::Register<LobbyPopup>("AdventuresLobbyPopup");
    Parts::Register<RewardsPopup>("AdventuresRewardsPopup");
    REGISTER_PARTS(AdventuresRewardsItemVM);
    Parts::Register<EventOverStatsPopup>("AdventuresEventOverStatsPopup");
    Parts::Register<LevelIntroPopup>("AdventuresLevelIntroPopup");
    Parts::Register<KeepGoingPopup>("AdventuresKeepGoingPopup");
    Parts::Register<TryAgainPopup>("AdventuresTryAgainPopup");
    REGISTER_PARTS(AdventuresLanguagePopup);
}

}
