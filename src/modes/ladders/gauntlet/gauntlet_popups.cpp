/*
 * Implements the popups that accompany a gauntlet: before and after a level, after a loss, at safe
 * zones and at the end of the event. Popups with data copy it from their config to observables in
 * ProcessConfig, and Fields binds these to the screen. The player's decision goes back through a
 * callback in the config, through the gauntlet service, or by navigating to the map. Several of
 * these steps destroy popups, the running one included, so the order of closing, opening and
 * navigating matters.
 */
#include "modes/ladders/gauntlet/gauntlet_popups.h"

#include "base/awaited.h"
#include "engine/input.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/header_model.h"
#include "match/hud/target_score_meter.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/reward_sums.h"
#include "modes/api/records/settings.h"
#include "modes/ladders/gauntlet/gauntlet_lobby.h"
#include "modes/ladders/gauntlet/gauntlet_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

namespace {

void StartTutorial(FtueSequences tutorial) {
    Service<ITriggerService>()->CheckTrigger(tutorial);
}

// Leads from the board to the map, or home if there is no gauntlet at the moment.
void LeaveBoard() {
    Service<INavigationService>()->Navigate(TheGauntlet()->HasActiveEvent()
            ? NavigationViews::POPUP_LOBBY_GAUNTLET
            : NavigationViews::LOBBY_HOME);
}

// ---- Before and after a level ----

class GauntletLevelIntroPopup final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<GauntletLevelIntroConfig>();
        _numLevel.Set(config.Level.LevelNumber);
        _isHard.Set(config.Level.IsHard);
        _numBoards.Set(config.NumBoards);
        // The plural also decides in AwaitBoard whether the tutorial about several boards starts.
        _levelsPlural.Set(config.NumBoards > 1);
        _targetScore.Set(config.TargetScore);
        for (int index = 0; index < config.NumBoards; ++index) {
            _boards.Add(Make<DuelsHeaderTurnPipModel>(index));
        }
        // The lobby ends this pause when the player comes back.
        Service<IToastService>()->SetPaused(true);
    }
    void OnIntroComplete() override { _routines.Start(AwaitBoard()); }
    // The player can't dismiss the intro, because it covers the screen while the board opens.
    // AwaitBoard closes it.
    void Cancel() override {}

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _numLevel, _isHard, _numBoards, _levelsPlural, _targetScore, _boards);
        PopupContent::Fields(binder);
    }

    // Opens the board at once and uses the time for reading, so the popup stays until both the
    // reading and the opening are done. Without a key press, a board that is ready after 1 second
    // is revealed after 2.5 seconds, and one that needs 4 seconds after 4.
    Routine AwaitBoard() {
        static constexpr double SecondsToRead = 2.5;  // short, because the board shows the same facts
        Awaited<bool> entered;
        ConfigAs<GauntletLevelIntroConfig>().OpenBoard(entered.Callback());
        co_await Until(&Input::WasAnythingPressed, SecondsToRead);
        // The answer may have come while the player was still reading; then this doesn't wait.
        const bool hasEntered = co_await entered;
        Accept();
        // The player hasn't got to the board, so no return to the lobby would end the pause that
        // ProcessConfig has begun. The tutorials are skipped too, as they explain the board.
        if (!hasEntered) co_return Service<IToastService>()->SetPaused(false);
        StartTutorial(FtueSequences::PUZZLE_PATH_GAMEBOARD_GOAL);
        // The tutorial about swapping boards waits until the level number from the settings is
        // reached.
        if (_numLevel >= Settings::GauntletShowBoardSwapFtueLevel()) {
            StartTutorial(FtueSequences::PUZZLE_PATH_BOARD_SWAP);
        }
        if (_levelsPlural) StartTutorial(FtueSequences::PUZZLE_PATH_MULTILEVEL);
    }

    Routines _routines;
    Observable<int> _numLevel, _numBoards, _targetScore;
    Observable<bool> _isHard, _levelsPlural;
    ObservableList<Ref<DuelsHeaderTurnPipModel>> _boards;
};

// The result of a level; it leads back to the map. The popup doesn't close by itself: an advert may follow,
// and would get a click that was meant for the button "Continue".
class GauntletMatchSummary final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<GauntletMatchSummaryConfig>();
        auto meter = Make<TargetScoreMeterModel>();
        meter->Score = config.CurrentScore;
        meter->TargetScore = config.TargetScore;
        _gameOverReason.Set(config.GameOverReason);
        _reward.Set(config.Reward);
        // The reward is null after a loss and for a level without one, and the screen needs to
        // tell this apart.
        _hasReward.Set(config.Reward != nullptr);
        _targetScoreMeterModel.Set(meter);
    }
    // Dismissing the result leads to the map just like the button, since there is nothing to go
    // back to on the finished board.
    void Cancel() override { Accept(); }
    void Accept() override {
        // Read first, because DestroyAllPopups removes this popup as well. After that call no
        // member is used, and Leave is static, so the advert's callback doesn't depend on the
        // popup either.
        const bool isWon = _gameOverReason == GameOverReason::TARGET_SCORE_REACHED;
        // A removed popup fades out over what follows. If it closed, the board would flash up before the map.
        Service<IPopupsService>()->DestroyAllPopups();
        // An advert follows only a win. Its callback ignores the result, so the player gets to the
        // map whether or not the advert was shown.
        if (!isWon) return Leave();
        Service<IAdsService>()->ShowInterstitial(
            AdsPlacement::GAUNTLET_WON_INTERSTITIAL, [](bool) { Leave(); });
    }

private:
    static void Leave() {
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
        // If the gauntlet has ended during the level, the map shows the next one or can't be opened.
        const bool isGauntletOver = !TheGauntlet()->HasActiveEvent() || !TheGauntlet()->CurrentLevel();
        if (!isGauntletOver) return LeaveBoard();
        // This notice calls LeaveBoard itself when it is closed after a level, so nothing
        // navigates here.
        Service<IPopupsService>()->OpenPopup(GauntletNotice("GauntletEventExpiredPopupContent"));
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _gameOverReason, _reward, _hasReward, _targetScoreMeterModel, _touched,
            _skipCount, _counted, _prizeFlies);
        PopupContent::Fields(binder);
    }

    Observable<GameOverReason> _gameOverReason;
    Observable<Ref<Object>> _reward;
    Observable<bool> _hasReward;
    Observable<Ref<TargetScoreMeterModel>> _targetScoreMeterModel;
    ObservableEvent _skipCount, _prizeFlies;
    Observable<Action<>> _touched{[this] { _skipCount.Raise(); }}, _counted{[this] { _prizeFlies.Raise(); }};
};

// ---- After a loss ----

class SafeZoneLossAversionPopupContent final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // The service's GetLossAversionCost returns a cost in every case, if need be 0 Gems, so it
        // can be dereferenced below.
        auto& cost = Offer().LossAversionCost;
        _remainingLevels.Set(Offer().RemainingLevels);
        _costModel.Set(cost);
        _paymentType.Set(PaymentFor(*cost));
        _rewards.AddRange(SumUpRewards(Offer().UnclaimedRewards));
        // Gems and free entries can be used at once, but a video must have been loaded. The
        // handler below follows the loading state, so the button may become usable, or unusable
        // again, while the popup is open.
        _canSaveProgress.Set(_paymentType != AD || Service<IAdsService>()->IsRewardedVideoLoaded());
        if (_paymentType != AD) return;
        _videoConnection = DomainEvents::RegisterDomainEventHandler<Harbix::RewardedVideoLoadedAdEvent>(
            [this](auto& e) { _canSaveProgress.Set(e.IsLoaded); });
    }
    void OnIntroComplete() override { StartTutorial(FtueSequences::PUZZLE_PATH_LOSS_AVERSION); }
    void Cancel() override { Close(/*keepProgress=*/false, /*video=*/nullptr, /*tutorial=*/{}); }

private:
    enum PaymentType : int32_t { AD = 0, GEMS = 1, FREE = 2 };
    static constexpr auto BoughtTutorial = FtueSequences::PUZZLE_PATH_LOSS_AVERSION_BOUGHT;

    static PaymentType PaymentFor(const HarbixCostModel& cost) {
        // A free entry is recognised by its commodity and not by its quantity. The service's
        // fallback of 0 Gems therefore counts as GEMS and takes the way through the purchase
        // check.
        if (cost.CommodityKey == FREE_LOSS_AVERSION) return FREE;
        return cost.IsVideoAds() ? AD : GEMS;
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _remainingLevels, _costModel, _paymentType, _rewards, _canSaveProgress,
            _onSaveButton, _onSkipButton, _noVideoYet);
        PopupContent::Fields(binder);
    }
    LossAversionConfig& Offer() const { return ConfigAs<LossAversionConfig>(); }

    void OnSaveProgress() {
        // The popup stays open and the screen can tell the player that there is no video yet.
        if (!_canSaveProgress) return _noVideoYet.Raise();
        if (_paymentType == AD) return WatchVideo();
        // This only checks whether the player can pay. The server charges the price when it gets the
        // decision.
        auto price = PurchaseItemModel::FromDebits({Offer().LossAversionCost->ToPurchaseCommodityModel()});
        // FREE comes first, so that the purchase service isn't asked about a free entry. If the
        // player can't pay, the popup stays open and the offer still stands.
        const bool canPay = _paymentType == FREE ||
            Service<ILexaroPurchaseService>()->EnsureCanAfford(*price, "gauntlet", "gauntlet");
        if (canPay) Close(/*keepProgress=*/true, /*video=*/nullptr, BoughtTutorial);
    }

    void WatchVideo() {
        Service<IAdsService>()->ShowRewardedVideo(
            AdsPlacement::GAUNTLET_LOSS_AVERSION_REWARDED, [self = Weak(this)](bool watched) {
                // The popup may have gone while the video was running. If the video was broken
                // off, the popup stays open, and the player can try again or decline.
                if (!self || !watched) return;
                auto request = Make<PayAheadRequest>();
                // The count is raised on the item that the service holds too. GetLossAversionCost
                // asks that item whether its limit is reached before it offers another video.
                self->Offer().LossAversionVideoAdItem->ItemLimit->IncreasePurchaseCount();
                request->ListingId = self->Offer().LossAversionVideoAdItem->Name;
                // With a video request the service sends no price, so the progress isn't paid for
                // twice.
                self->Close(/*keepProgress=*/true, request, BoughtTutorial);
            });
    }

    void Close(bool keepProgress, Ref<PayAheadRequest> video, std::optional<FtueSequences> tutorial) {
        // All ways out of this popup lead through here. The check lets only the first one count,
        // which matters because the callback in OnClose gives away its continuation and must not
        // run twice.
        if (IsBeingClosed()) return;
        // Accept closes the popup for a refusal as well. What the player has decided is told by
        // keepProgress alone.
        Accept();
        Offer().OnClose(keepProgress, std::move(video));
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
        if (tutorial) StartTutorial(*tutorial);
    }

    Connection _videoConnection;
    Observable<int> _remainingLevels;
    Observable<Ref<HarbixCostModel>> _costModel;
    Observable<PaymentType> _paymentType;
    Observable<bool> _canSaveProgress;
    ObservableEvent _noVideoYet;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Action<>> _onSaveButton{{this, &SafeZoneLossAversionPopupContent::OnSaveProgress}};
    Observable<Action<>> _onSkipButton{[this] {
        // The same decision as Cancel, but only the button starts the tutorial about declining.
        Close(/*keepProgress=*/false, /*video=*/nullptr, FtueSequences::PUZZLE_PATH_LOSS_AVERSION_DECLINED);
    }};
};

// ---- Safe zones ----

// Offers the rewards of a completed stage. If the player closes the popup instead of collecting them, they go
// to the inbox.
class SafeZoneReachedPopupContent final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _rewards.AddRange(SumUpRewards(ConfigAs<SafeZoneReachedConfig>().UnclaimedRewards));
        // The gauntlet may have been replaced or be absent by now, so it is asked for again. Once
        // the whole map is done, the title says so instead of speaking of a safe zone.
        if (const auto gauntlet = TheGauntlet()->CurrentGauntlet(); gauntlet && gauntlet->IsMapComplete()) {
            titleLocalizationKey = "GAUNTLET_COMPLETE_TITLE";
        }
    }
    void OnIntroComplete() override { StartTutorial(FtueSequences::PUZZLE_PATH_FIRST_CHECKPOINT); }
    // The request starts after the popup has faded out, so that its loading screen and the prizes
    // don't appear on top of it.
    void OnOutroAfterAcceptComplete() override { TheGauntlet()->CollectUnclaimedRewards(); }
    void OnOutroAfterCancelComplete() override { TheGauntlet()->SendToInboxUnclaimedRewards(); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rewards);
        // The two buttons use the popup's own accept and cancel actions. Closing the popup in
        // another way that cancels it therefore also sends the rewards to the inbox.
        binder.Field("_collectNowAction", _onAcceptPopup);
        binder.Field("_sendToInboxAction", _onCancelPopup);
        PopupContent::Fields(binder);
    }

    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
};

// Shows the status that the safe zone had when it was tapped. The config holds a copy, so later
// changes on the map don't reach the popup.
class GauntletSafeZonePopup final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _safeZoneStatus.Set(ConfigAs<GauntletSafeZoneConfig>().SafeZoneStatus);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _safeZoneStatus);
        PopupContent::Fields(binder);
    }

    Observable<GauntletMapSafeZoneVM::SafeZoneStatus> _safeZoneStatus;
};

// Tells the player that the gauntlet has ended. With this popup, the map and all other popups close. If it
// has opened after a level, it leads on from there.
class GauntletEventExpiredPopup final : public PopupContent {
    void OnClose() override {
        PopupContent::OnClose();
        const auto map = TheGauntlet()->LobbyPopupInstance;
        // Without an open map, the player has come from a level. This is noted before Cancel,
        // which may make the map's instance disappear.
        const bool wasLevelFinished = !map;
        if (map) map->Cancel();
        Service<IPopupsService>()->DestroyAllPopups(PopupSkeleton.Get());
        // Navigation comes last, because DestroyAllPopups would otherwise remove the map that it
        // opens.
        if (wasLevelFinished) LeaveBoard();
    }
};

}

void RegisterGauntletPopups() {
    REGISTER_PARTS(GauntletLevelIntroPopup, GauntletMatchSummary, SafeZoneLossAversionPopupContent,
        SafeZoneReachedPopupContent, GauntletSafeZonePopup, GauntletEventExpiredPopup);
}

}
