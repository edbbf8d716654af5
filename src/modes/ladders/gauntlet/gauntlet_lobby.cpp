/*
 * Runs the gauntlet's lobby, from showing the player's progress to starting a level. ShowProgress
 * is the central routine: it takes the service's current model, settles a pending loss, animates a
 * change of level and only then lets the player touch the screen. It runs on opening, when the
 * server brings a new model, and when a level couldn't be entered. The _playerCanTouch flag ties
 * the parts together, since the play buttons and the check for new models do nothing while it is
 * false.
 */
#include "modes/ladders/gauntlet/gauntlet_lobby.h"

#include "base/awaited.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/reward_sums.h"
#include "modes/api/records/cooldown_bypass.h"
#include "modes/ladders/gauntlet/gauntlet_popups.h"
#include "modes/ladders/gauntlet/gauntlet_service.h"
#include "modes/shared/motion.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

void GauntletLobbyPopup::Describe(PartFields& f) {
    LadderScreen::Describe(f);
    PART_FIELDS(f, GauntletLobbyPopup, _mapVM, _tray, _flyingReward);
}

void GauntletLobbyPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _endDate, _currentLevel, _playerCanTouch, _isMapCompleted, _showContinueButton,
        _hasRewardsToCollect, _collectRewardList, _flyingRewardModel, _collectedRewardPanelStatus,
        _collectedRewardsClick, _playFreeClick, _payGemsClick, _viewAdClick);
    binder.Field("_showPlayFreeButton", _entry.IsFree);
    binder.Field("_payGemsButtonValue", _entry.Price);
    binder.Field("_freeInEndDate", _entry.FreeAt);
    binder.Field("_enableViewAdButton", _entry.IsVideoOffered);
    binder.Field("_canWatchAd", _entry.CanWatchVideo);
    binder.Field("_isRewardedVideoLoaded", _entry.IsVideoLoaded);
    binder.Field("_adsAvailableText", _entry.VideoText);
    binder.Field("_hasCharm", _entry.HasCharm);
    binder.Field("_charmEntryBypassModelControllerPair", _entry.CharmBypass);
    LadderScreen::Fields(binder);
}

void GauntletLobbyPopup::ProcessConfig() {
    LadderScreen::ProcessConfig();
    TheGauntlet()->LobbyPopupInstance = this;
    LogAnalytics();
    _entry.OfferCharm(_playFreeClick);
    // The lock also keeps OnTick from starting ShowProgress while the level loads. OnGameEntered
    // brings the header back if the start fails.
    On<GauntletGameStartingEvent>([this](auto&) {
        ToggleHeader(false);
        _playerCanTouch.Set(false);
    });
    On<NetworkHealthEvent>([this](auto& health) {
        if (!health.IsReachable()) {
            ShowLadderConnectionLost(/*isMatching=*/false, {this, &GauntletLobbyPopup::Cancel});
        }
    });
    On<FeatureAvailabilityStatusChangedEvent>([](auto& feature) {
        if (feature.FeatureId != FeatureLocks::GAUNTLET || feature.Enabled) return;
        Service<IPopupsService>()->OpenPopup(GauntletNotice("GauntletEventExpiredPopupContent"));
    });
    ToggleHeader(true);
    _routines.Start(ShowProgress());
}

void GauntletLobbyPopup::LogAnalytics() {
    const bool fromCarousel = ConfigAs<Config>().FromCarousel;
    ScreenInteractionEvent event;
    event.FlowIdentifier = "gauntlet";
    event.FlowOrder = 1;
    event.InteractionCategory = "display";
    event.ScreenName = fromCarousel ? "main_lobby" : "start_game_popup";
    event.EntityCategory = "main_lobby";
    event.ButtonCategory = fromCarousel ? "carousel_card" : "start_game_card";
    event.InteractionType = "CLICK";
    event.InteractionTrigger = "start_gauntlet_button";
    Service<IDataEventService>()->Publish(event);

    // The second event reuses the object, so it keeps the flow identifier and the interaction
    // category of the first.
    event.FlowOrder = 2;
    event.ScreenName = "gauntlet_main_lobby";
    event.EntityCategory = "gauntlet";
    event.ButtonCategory = "main_lobby";
    event.InteractionType = "IMPRESSION";
    event.InteractionTrigger = "screen";
    Service<IDataEventService>()->Publish(event);
}

void GauntletLobbyPopup::Cancel() {
    // Stops ShowProgress first, so that it can't go on to open popups or move the map while the
    // lobby closes.
    _routines.StopAll();
    Service<INavigationService> navigation;
    // The board of the last level may still be open below this popup.
    if (navigation->Current()->View == NavigationViews::GAME_GAUNTLET) navigation->BackNavigate();
    if (node->ActiveInHierarchy()) {
        LadderScreen::Cancel();
    } else {
        DestroyPopup();
    }
}

void GauntletLobbyPopup::OnDestroyed() {
    _routines.StopAll();
    _connections.Clear();
    LadderScreen::OnDestroyed();
}

void GauntletLobbyPopup::SetLanguage(GameLocale locale) {
    ShowLanguage(locale);
    // ShowCurrentGauntlet reads the language from the model. Without this, showing the same model
    // again would bring back the old language.
    _gauntlet->SetLocale(locale);
}

// ---- Showing the player's progress ----

void GauntletLobbyPopup::OnTick() {
    LadderScreen::OnTick();
    _entry.Update();
    // Each answer of the server brings a new model.
    auto current = TheGauntlet()->CurrentGauntlet();
    // Compares the objects, so a fresh answer counts as new even with equal contents. A model with
    // another TreeId belongs to a different gauntlet and is left alone here.
    const bool isNewModel = current && current != _gauntlet && current->TreeId == _gauntlet->TreeId;
    // ShowProgress clears the flag while it runs, so a model that arrives in the meantime doesn't
    // start it twice.
    if (_playerCanTouch && isNewModel) _routines.Start(ShowProgress());
}

bool GauntletLobbyPopup::ShowCurrentGauntlet() {
    auto service = TheGauntlet();
    if (!service->CurrentGauntlet()) return false;
    _gauntlet = service->CurrentGauntlet();
    Service<IIngameBadgesService>()->AddSeen("gauntlet", _gauntlet->TreeId);
    ShowLanguage(_gauntlet->Locale);
    _endDate.Set(_gauntlet->ExpireTime());
    _currentLevel.Set(_gauntlet->Position);
    _isMapCompleted.Set(_gauntlet->IsMapComplete());
    _showContinueButton.Set(service->HasGameInProgress());
    _entry.SetLadder(_gauntlet, {Settings::GauntletWaitPrices()});
    return _mapVM->Show(_gauntlet);
}

void GauntletLobbyPopup::ShowTray(bool withoutLast) {
    auto rewards = _gauntlet->GetCurrentStageUnclaimedRewards();
    // Set before the last reward is taken out. With a single reward still to fly in, the list is
    // empty but the flag is already true.
    _hasRewardsToCollect.Set(!rewards.empty());
    if (withoutLast && !rewards.empty()) rewards.pop_back();
    _collectRewardList.Clear();
    _collectRewardList.AddRange(SumUpRewards(rewards));
}

void GauntletLobbyPopup::OnCollectedRewardsClick() {
    using enum CollectedRewardsPanelStatus;
    // A tap opens the panel from IDLE or CLOSING and closes it from OPENING. Without rewards, it
    // can only close.
    const bool isClosing = _collectedRewardPanelStatus == OPENING || !_hasRewardsToCollect;
    _collectedRewardPanelStatus.Set(isClosing ? CLOSING : OPENING);
}

Routine GauntletLobbyPopup::ShowProgress() {
    // Unlocked only at the end of the routine. The early exits leave the lobby locked, as they
    // close it or show an error whose handler does.
    _playerCanTouch.Set(false);
    if (!ShowCurrentGauntlet()) co_return Cancel();
    // Taken before the position is acknowledged, and used again for the trigger at the end. Going
    // from 3 to 4 counts as a win, but not if the current level is a safe zone.
    const bool hasWon =
        _gauntlet->PreviousPosition < _gauntlet->Position && !_gauntlet->IsCurrentLevelSafeZone();
    ShowTray(hasWon);
    co_await _mapVM->ScrollToPlayer();
    // Popups come when the map has faded in.
    if (PopupSkeleton->IsAnimating()) co_await Until([this] { return !PopupSkeleton->IsAnimating(); });
    if (!NetworkHealthHelper::IsInternetReachable()) {
        co_return ShowLadderConnectionLost(/*isMatching=*/false, {this, &GauntletLobbyPopup::Cancel});
    }

    if (_gauntlet->HasPendingLossAversion) {
        Awaited<void> settled;
        TheGauntlet()->TryShowLossAversionPopup(settled.Callback());
        // The callback alone isn't enough, as another popup may still cover the lobby. The model
        // is then read again, since the decision may have changed it. If the loss is still
        // pending, it couldn't be settled, and the lobby closes after the message.
        co_await Until([&] { return settled.Ready() && IsOnTop(); });
        if (!ShowCurrentGauntlet()) co_return Cancel();
        if (_gauntlet->HasPendingLossAversion) {
            co_return ShowLadderFailure({this, &GauntletLobbyPopup::Cancel});
        }
    }
    if (_gauntlet->HasLevelChanged()) {
        co_await Seconds(0.5);
        co_await Until([this] { return IsOnTop(); });
        // The reward belongs to the level just beaten, one below the new position. A change of
        // level without a win moves the player but sends nothing to the tray.
        if (hasWon) co_await SendRewardToTheTray(_gauntlet->Position - 1);
        co_await _mapVM->MoveToCurrentLevel();
        // Comes after the animation. If the lobby closes earlier, the position isn't acknowledged
        // by this routine.
        TheGauntlet()->AcknowledgePosition();
    }
    // Shows the full tray in any case, also when the beaten level had no reward to send.
    ShowTray();
    _playerCanTouch.Set(true);
    TheGauntlet()->TryLaunchSafeZonePopUp();
    Service<ITriggerService>()->CheckTrigger(
        hasWon ? FtueSequences::PUZZLE_PATH_TEACHING_SAFE_ZONE : FtueSequences::PUZZLE_PATH_FIRST_IMPRESSION);
}

Routine GauntletLobbyPopup::SendRewardToTheTray(int level) {
    auto reward = _gauntlet->GetLevelModel(level)->HeaderReward();
    if (!reward) co_return;
    _hasRewardsToCollect.Set(true);
    _flyingRewardModel.Set(reward);
    _flyingReward->SetActive(true);
    // Both ends are converted to the parent's space, so the height of the arc is measured there
    // too.
    auto& space = _flyingReward->Parent()->Place();
    const Vec3 from = space.ToLocal(_mapVM->NodeOf(level).Place().WorldPosition());
    const Vec3 to = space.ToLocal(_tray->Place().WorldPosition());
    co_await Animate(0.7f, EquationEnum::SineEaseInOut, [&](float progress) {
        // At a progress of 0.25, this is 0.75, which lifts the reward by 120 and scales it to
        // 1.45. The peak in the middle is 160 and 1.6.
        const float arc = 4 * progress * (1 - progress);  // 0 at both ends, 1 in the middle
        _flyingReward->Place().SetWorldPosition(
            space.ToWorld(from + (to - from) * progress + Vec3(0, 160 * arc, 0)));
        SetScale(*_flyingReward, 1 + 0.6f * arc);
    });
    _flyingReward->SetActive(false);
    // The tray now includes the last reward, which takes over from the hidden flying one.
    ShowTray();
    Start(Bump(_tray, 0.1f));
}

// ---- Starting a level ----

void GauntletLobbyPopup::OnPlayClick() {
    _collectedRewardPanelStatus.Set(CollectedRewardsPanelStatus::CLOSING);
    auto service = TheGauntlet();
    // A game in progress is resumed before any cost is checked, so the player doesn't pay for a
    // second one.
    if (!_playerCanTouch || !service->HasActiveEvent() || service->TryResumeGameInProgress()) return;
    // The free button and the gems button both end up here. The entry decides what the level
    // costs.
    if (_entry.EnsureAffordable()) service->PlayGauntletGame(_entry.ExpectedCost());
}

void GauntletLobbyPopup::OnViewAdButtonClick() {
    if (!_playerCanTouch) return;
    // The order is video, PayAhead, then the level, with the video as its payment.
    _entry.WatchVideo([this](Ref<PayAheadRequest> request) {
        TheGauntlet()->PayAhead(request, [self = Weak(this)](bool isPaid) {
            // The lobby may have closed or been locked while the server answered.
            if (!self || !self->_playerCanTouch) return;
            // With no handler, the message leaves the lobby open for another try.
            if (!isPaid) return ShowLadderFailure(/*onClosed=*/nullptr);
            auto video = Make<LineItemAdjustmentDto>();
            video->CommodityKey = "VideoAd";
            TheGauntlet()->PlayGauntletGame(video);
        });
    });
}

void GauntletLobbyPopup::OnGameEntered(bool success) {
    if (success) return Leave();
    ToggleHeader(true);
    // Reads the model again and unlocks the lobby when it is done.
    _routines.Start(ShowProgress());
}

}
