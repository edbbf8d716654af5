/*
 * Runs the duels screen: it loads the current ladder, walks the player up to their position,
 * searches for an opponent and enters the board. The state tells which step the screen is in, and
 * since several checks compare states by order, the order of the enum matters. Load and
 * AwaitConfirmation are started through Run, which stops the routine before them. A search lives
 * as long as _matchmaking, whose callbacks move the screen on, and AbandonMatch ends it and
 * returns to IDLE.
 */
#include "modes/ladders/duels/duels_match_start_popup.h"

#include "base/awaited.h"
#include "framework/assets/time_format.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/server_clock.h"
#include "framework/shell/api/errors_service.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/mode_popups.h"
#include "modes/api/records/settings.h"
#include "modes/api/records/tree_climb.h"
#include "modes/api/triggers.h"
#include "modes/ladders/duels/duels_service.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_request.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

using NetworkHealthHelper::IsInternetReachable;

// Content tied to the trigger goes first. The general popup opens only if there is none, and its
// name must match the one in RegisterModePopupNames.
static void ShowInformation() {
    const bool isAnswered = Service<ITriggerService>()->CheckTrigger(
        Triggers::ClickInfoDuels, /*callback=*/nullptr, /*allowDynamic=*/false);
    if (isAnswered) return;
    Service<IPopupsService>()->OpenPopup(
        Service<IDynamicContentRuleService>()->GetRegisteredPopup("InfoPopupDuels"));
}

void DuelsMatchStartPopup::Describe(PartFields& f) {
    LadderScreen::Describe(f);
    PART_FIELDS(f, DuelsMatchStartPopup, _track, _background, _delayForDuelsNavigation);
}

void DuelsMatchStartPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _matchingState, _self, _opponent, _opponentName, _winStreaks,
        _winStreakLevel, _opponentWinStreakLevel, _turnsAmount, _turnTime, _eventExpireTime, _boostHint,
        _refreshingLeaderboard, _showSearchingUser, _cancelButtonVisible, _startGame, _eventExpired,
        _watchRewardedVideo, _gameInfo);
    // These fields belong to _entry, so each is bound by hand under the name that the view uses.
    binder.Field("_freeToEnter", _entry.IsFree);
    binder.Field("_entryCost", _entry.Price);
    binder.Field("_nextEntryTime", _entry.FreeAt);
    binder.Field("_showRewardedVideoButton", _entry.IsVideoOffered);
    binder.Field("_enableRewardedVideoButton", _entry.CanWatchVideo);
    binder.Field("_isRewardedVideoLoaded", _entry.IsVideoLoaded);
    binder.Field("_rewardedVideoText", _entry.VideoText);
    binder.Field("_hasCharm", _entry.HasCharm);
    binder.Field("_charmEntryBypassModelControllerPair", _entry.CharmBypass);
    LadderScreen::Fields(binder);
}

void DuelsMatchStartPopup::ProcessConfig() {
    LadderScreen::ProcessConfig();
    Service<ILexaroProfileService> profile;
    _self.Set(profile->Self());
    ShowLanguage(profile->PrimaryLanguage());
    _gameInfo.Set(ShowInformation);
    _entry.OfferCharm(_startGame);
    On<NetworkHealthEvent>([this](auto& health) { OnNetworkHealth(health.IsReachable()); });
    // A search doesn't go on in the background. Once an opponent is found, the pause is ignored,
    // because the duel is about to begin. Without a search, AbandonMatch returns false and nothing
    // is loaded again.
    On<ApplicationPauseEvent>([this](auto& pause) {
        if (pause.IsPaused && _state != OPPONENT_FOUND && AbandonMatch()) Reload();
    });
    // Collecting a reward interrupts the walk, so the state goes back to the walk afterwards.
    _connections += _track->Collecting.Connect(
        [this](bool collecting) { ChangeState(collecting ? COLLECTING_REWARD : TWEEN_TO_POSITION); });
    _connections +=
        _entry.VideoListingFound.Connect([this] { PublishInteraction(InteractionType::IMPRESSION); });
    // Comes last, so that the track's signals are connected before the routine can start a walk.
    Reload();
}

// The flags follow from the order of the states, so a new state must be put in the right place in
// the enum: before OPPONENT_FOUND if the player may still cancel, and before TWEEN_TO_POSITION if
// the ladder is still loading.
void DuelsMatchStartPopup::ChangeState(DuelsAnimationState state) {
    _state.Set(state);
    _cancelButtonVisible.Set(state < OPPONENT_FOUND);
    _refreshingLeaderboard.Set(state < TWEEN_TO_POSITION);
    ToggleHeader(state < SEARCHING_FOR_OPPONENT);
}

// Without the stop, two routines would set the state in turn. The stopped routine can be the
// caller's own, as when OnWalkEnded reloads during Load.
void DuelsMatchStartPopup::Run(Routine routine) {
    _routines.StopAll();
    _routines.Start(std::move(routine));
}

// During a search, the first call only ends the search and leaves the screen at IDLE. The next one
// closes the screen.
void DuelsMatchStartPopup::Cancel() {
    if (_state >= OPPONENT_FOUND) return;  // the duel is about to begin
    if (AbandonMatch()) return;
    _routines.StopAll();
    if (node->ActiveInHierarchy()) {
        LadderScreen::Cancel();
    } else {
        DestroyPopup();
    }
}

// If a finished duel lies behind this screen, the player leaves its board, too. A link can also have opened
// this screen during a duel, to which the player then returns.
void DuelsMatchStartPopup::OnClose() {
    LadderScreen::OnClose();
    Service<INavigationService> navigation;
    const auto duel = Service<ILexaroTurnService>()->GameDetailDto();
    // No duel at all counts as a finished one.
    const bool isOver = !duel || duel->IsGameOver();
    // OUTRO means that the screen closes because a new duel's board has just been entered, and
    // that board mustn't be left.
    if (isOver && _state != OUTRO && navigation->Current()->View == NavigationViews::GAME_ARENA_DUELS) {
        navigation->BackNavigate();
    }
}

void DuelsMatchStartPopup::OnDestroyed() {
    // The routines stop before _matchmaking goes, because EnterBoard reads it after its wait.
    _routines.StopAll();
    _connections.Clear();
    _matchmaking = nullptr;
    LadderScreen::OnDestroyed();
    DuelsUpdatedEvent::Raise();
}

// ---- The ladder ----

void DuelsMatchStartPopup::Reload() {
    Run(Load());
}

// Takes the screen from INIT to the walk. It ends early with a popup if the player has finished
// the ladder or if there is nothing left to play or collect.
Routine DuelsMatchStartPopup::Load() {
    ChangeState(INIT);
    // Waits without a limit. OnNetworkHealth stays silent meanwhile, because the screen is neither
    // idle nor matching.
    co_await Until([] { return IsInternetReachable(); });
    ChangeState(CHECK_FTUE_AND_DYNAMIC_CONTENT);
    Service<ITriggerService> triggers;
    const bool hasContent =
        triggers->CheckTrigger(Triggers::EnterDuelsLobby, /*callback=*/nullptr, /*allowDynamic=*/false);
    if (hasContent) {
        // Gives the content a frame to appear. Before that, IsOnTop could still be true, and the
        // wait would end at once.
        co_await NextFrame();
        co_await Until([&] { return IsOnTop() && !triggers->FtueRunning(); });
    }

    ChangeState(GRAB_DATA);
    Awaited<void> answered;
    TheDuels()->GetCurrentDuels(answered.Callback(), /*forceRefresh=*/true);
    // Waits for the screen to be on top as well, so that the walk doesn't play behind another
    // popup.
    co_await Until([&] { return answered.Ready() && IsOnTop(); });
    _duelsModel = TheDuels()->Current();
    // This check must come before the next one, which also catches finished ladders. Here the
    // event is still running, so the popup can name the remaining time.
    if (_duelsModel && _duelsModel->IsDone() && _duelsModel->Active()) {
        const Text remainingTime = FormatTime(_duelsModel->ExpireTime() - Now(), TimeRangeDisplay::SHORT);
        co_return Service<IPopupsService>()->OpenPopup(
            DuelsWonPopup(remainingTime, {this, &DuelsMatchStartPopup::Cancel}));
    }
    // A ladder that is no longer active still goes on to the walk if it has unclaimed rewards, so
    // that the player can collect them.
    const bool isOver = !_duelsModel || _duelsModel->IsDone() ||
        (!_duelsModel->Active() && !_duelsModel->HasUnclaimedRewards());
    if (isOver) {
        co_return Service<IPopupsService>()->OpenPopup(
            DuelsEventOverPopup({this, &DuelsMatchStartPopup::Cancel}));
    }
    Service<IIngameBadgesService> badges;
    // Must be read before AddSeen, which marks this ladder as seen.
    const bool isNew = badges->IsPending("duels", _duelsModel->TreeId);
    badges->AddSeen("duels", _duelsModel->TreeId);
    ShowLadder();

    ChangeState(DATA_RECEIVED);
    co_await _track->GoToStart(isNew);  // the hills, which move with the ladder, are visible already
    // A move from position 2 to 3 is first acknowledged to the server. If the positions are equal,
    // the walk follows directly.
    if (_duelsModel->PreviousPosition != _duelsModel->Position) {
        Awaited<void> acknowledged;
        TheDuels()->AcknowledgePosition(acknowledged.Callback());
        co_await Until([&] { return acknowledged.Ready() && IsOnTop(); });
        co_await _track->GoToStart(isNew);  // the answer has renewed the rows
    }
    ChangeState(TWEEN_TO_POSITION);
    co_await _track->WalkUp(isNew, [this](DuelsTrack::Outcome outcome) { OnWalkEnded(outcome); });
}

// Needs a ladder in _duelsModel, which Load has checked.
void DuelsMatchStartPopup::ShowLadder() {
    auto& ladder = *_duelsModel;
    Service<IToastService>()->DismissToastsForRefId(ladder.TreeId);
    auto config = TheDuels()->Config();
    // Shows half of the configured turns, one player's share: 10 turns appear as 5.
    _turnsAmount.Set(Concat(config->TurnCount / 2));
    _turnTime.Set(FormatTime(TimeSpan::FromMilliseconds(config->TurnDuration), TimeRangeDisplay::SECONDS,
        /*lexicalDisplay=*/true));
    _winStreaks.Set(Concat(ladder.WinStreak));
    _winStreakLevel.Set(GetDuelsWinstreakLevel(ladder.WinStreak));
    _eventExpireTime.Set(ladder.TimerModel->ExpireTime());
    _entry.SetLadder(_duelsModel, TheDuels()->CooldownCalculator());
    _track->Show(_duelsModel);
    _background->Show(ladder.AssetConfig, {this, &DuelsMatchStartPopup::Cancel});
}

void DuelsMatchStartPopup::OnWalkEnded(DuelsTrack::Outcome outcome) {
    if (outcome == DuelsTrack::Outcome::Completed) return Reload();
    if (outcome == DuelsTrack::Outcome::GivenUp) return Cancel();
    // If the ladder has ended, that explains the interruption, so the failure is only shown for
    // one that is still running.
    if (outcome == DuelsTrack::Outcome::Interrupted) {
        if (!CheckEventExpired()) ShowLadderFailure({this, &DuelsMatchStartPopup::Cancel});
        return;
    }
    // IDLE must come before the check, which sets NONE for an ended ladder. The other way round,
    // IDLE would replace NONE and StartGame would accept a click. The check is needed because
    // OnEventExpired ignores an end during the walk.
    ChangeState(IDLE);
    CheckEventExpired();
}

// If the ladder has ended, tells the player, and then loads the next one. Returns false if it hasn't.
bool DuelsMatchStartPopup::CheckEventExpired() {
    if (_duelsModel->Active() && !_duelsModel->HasExpired()) return false;
    // NONE keeps StartGame and OnEventExpired from acting until the reload, so the popup isn't
    // opened twice.
    ChangeState(NONE);
    DuelsUpdatedEvent::Raise();
    // The popup can outlive this screen, hence the weak reference.
    Service<IPopupsService>()->OpenPopup(DuelsEventOverPopup([self = Weak(this)] {
        if (self) self->Reload();
    }));
    return true;
}

void DuelsMatchStartPopup::OnEventExpired() {
    // In other states the end is noticed later: after the walk, after a failed search, or before a
    // new one.
    if (_state == IDLE) CheckEventExpired();
}

void DuelsMatchStartPopup::OnNetworkHealth(bool isReachable) {
    const bool needsConnection = _state == IDLE || IsMatching();
    if (isReachable || !needsConnection) return;
    // AbandonMatch gives up the search and also tells the message whether there was one.
    ShowLadderConnectionLost(AbandonMatch(), {this, &DuelsMatchStartPopup::Cancel});
}

// ---- Starting a duel ----

void DuelsMatchStartPopup::StartGame() {
    if (_state != IDLE || !IsInternetReachable()) return;
    // The expiry is checked first, so that the player isn't asked to pay for a ladder that has
    // ended.
    if (CheckEventExpired() || !_entry.EnsureAffordable()) return;
    auto cost = _entry.ExpectedCost();
    // Paying although a video was on offer is reported as skipping the wait. A free entry isn't
    // reported.
    if (cost->Quantity > 0 && _entry.VideoListing()) {
        PublishInteraction(InteractionType::CLICK, "skip_cooldown");
    }
    SearchForOpponent(cost);
}

void DuelsMatchStartPopup::WatchRewardedVideo() {
    PublishInteraction(InteractionType::CLICK, "watch_ad");
    _entry.WatchVideo([this](Ref<PayAheadRequest> request) {
        // The state is checked after the video and again after the payment, because the screen may
        // have moved on during either.
        if (_state != IDLE) return;
        TheDuels()->PayAhead(request, [self = Weak(this)](bool isPaid) {
            if (!self || self->_state != IDLE) return;
            // Without a connection, OnNetworkHealth tells the player, but it wouldn't during a reload.
            if (!isPaid && !IsInternetReachable()) return;
            if (!isPaid) return self->Reload();  // the waiting time may be over anyway
            // The video takes the place of the price, so this item is sent instead of the expected
            // cost.
            auto video = Make<LineItemAdjustmentDto>();
            video->CommodityKey = "VideoAd";
            self->SearchForOpponent(video);
        });
    });
}

void DuelsMatchStartPopup::SearchForOpponent(Ref<LineItemAdjustmentDto> cost) {
    using Self = DuelsMatchStartPopup;
    // Popups behind this screen would cover the board.
    Service<IPopupsService>()->DestroyAllPopups(PopupSkeleton.Get());
    // The search may follow one whose opponent didn't confirm, so that opponent's details must go
    // first.
    _opponent.Set(nullptr);
    _opponentName.Set("");
    _opponentWinStreakLevel.Set(DuelsWinStreakLevel::NONE);
    _showSearchingUser.Set(true);
    ChangeState(SEARCHING_FOR_OPPONENT);
    auto request = Make<LexaroGameCreateRequest>();
    request->Locale = Service<ILexaroProfileService>()->PrimaryLanguage();
    request->GameMode = GameMode::DUEL;
    request->GameType = GameType::LEXARO;
    request->StartContext = StartContext::Random;
    request->TreeClimbKey = _duelsModel->TreeId;
    // Lets the server refuse the game if its price is another one. OnSearchFailed then loads the
    // ladder again.
    request->ExpectedEntryCost = std::move(cost);
    _matchmaking = std::make_unique<DuelsMatchmaking>(request,
        DuelsMatchmaking::Listener{.Created = {this, &Self::OnGameCreated},
            .OpponentFound = {this, &Self::OnOpponentFound},
            .AntesResolved = {this, &Self::OnAntesResolved},
            .Failed = {this, &Self::OnSearchFailed}});
}

void DuelsMatchStartPopup::OnGameCreated(const GameDetailDto& game) {
    auto boosts = GetParcel<BoostsDataParcel>(game.Data);
    const auto offered = boosts ? boosts->BoostsAvailablePerUser.Get(OwnUserId()) : std::vector<BoostType>();
    // If no boosts are offered, or the game has no such parcel, the earlier hint stays.
    if (!offered.empty()) _boostHint.Set(PickRandom(offered));
}

// If the server has refused the game, the ladder or its price may have changed, so the ladder is loaded
// again. A new price needs no message, because the player sees it.
void DuelsMatchStartPopup::OnSearchFailed(Ref<Error> error) {
    // Comes before the check for the end, because it sets IDLE, which would replace the NONE set
    // there.
    AbandonMatch();
    if (CheckEventExpired()) return;
    // Without an error the screen stays at IDLE and shows the lost connection. A network error
    // reloads and shows the same message, a wrong price reloads silently, and other errors reload
    // and show the refusal.
    if (error) Reload();
    if (!error || IsNetworkError(*error)) {
        return ShowLadderConnectionLost(/*isMatching=*/true, /*onClosed=*/nullptr);
    }
    if (!LexaroErrors::TreeClimb::InvalidPayAheadAmount.Is(error)) ShowLadderRefusal(error);
}

// Asks for the opponent's profile while AwaitConfirmation is already running, and that routine
// waits a moment for it.
void DuelsMatchStartPopup::OnOpponentFound(int userId) {
    _matchingState.Set(DuelsMatchingState::SEARCHING);
    Service<ILexaroProfileService>()->GetProfile(
        userId, [self = Weak(this), match = Weak(_matchmaking.get())](const auto& answer) {
            // The weak reference to the search drops a late answer, which could otherwise show the
            // former opponent during the next search.
            if (!self || !match || !answer.IsSuccess() || !answer.Data) return;
            auto& profile = answer.Data;
            self->_opponent.Set(profile);
            self->_opponentName.Set(profile->DisplayNameOrYou());
            // This also ends the first wait in AwaitConfirmation.
            self->_showSearchingUser.Set(false);
            if (profile->HeadToHeadStats) {
                // The losing streak of the head-to-head statistics is taken as the opponent's
                // winning streak, so 3 losses give the level of 3 wins.
                self->_opponentWinStreakLevel.Set(
                    GetDuelsWinstreakLevel(profile->HeadToHeadStats->CurrentLosingStreak));
            }
        });
    Run(AwaitConfirmation());
}

// Runs until both players have staked their antes. If the opponent takes too long, the screen says so and
// waits once more. Then it searches for another opponent.
Routine DuelsMatchStartPopup::AwaitConfirmation() {
    static constexpr float TIMEOUT_FOR_PROFILE = 1;
    const float waitSeconds = Settings::SyncWaitDuration();
    // If the profile takes longer than a second, the screen goes on without it. With a waitSeconds
    // of 10, the next search begins after 20 to 21 seconds.
    co_await Until([this] { return !_showSearchingUser; }, TIMEOUT_FOR_PROFILE);
    ChangeState(CONFIRMATION);
    co_await Seconds(waitSeconds);
    _matchingState.Set(DuelsMatchingState::OPPONENT_INVALID);
    _showSearchingUser.Set(true);
    ChangeState(INVALID_OPPONENT);
    co_await Seconds(waitSeconds);
    // This stops the present routine as well, so what follows must do without another co_await.
    AbandonMatch();
    if (CheckEventExpired()) co_return;
    SearchForOpponent(_entry.ExpectedCost());
    // This must come last, because its text replaces that of the new state.
    _matchingState.Set(DuelsMatchingState::REQUEUING);
}

Routine DuelsMatchStartPopup::EnterBoard() {
    _matchingState.Set(DuelsMatchingState::SEARCHING);
    _showSearchingUser.Set(!_opponent.Value());
    ChangeState(OPPONENT_FOUND);
    co_await Seconds(_delayForDuelsNavigation);
    Service<INavigationService>()->Navigate(
        NavigationViews::GAME_ARENA_DUELS, _matchmaking->GameId(), [self = Weak(this)](bool hasEntered) {
            // The search may have been given up while the board was opening, and then there is
            // nothing to hand over.
            if (!self || !self->_matchmaking) return;
            if (!hasEntered) {
                self->AbandonMatch();
                return self->Reload();
            }
            // The game must belong to the board before the screen goes, because OnDestroyed drops
            // _matchmaking. OUTRO must also be set before Leave, because OnClose relies on it.
            self->_matchmaking->HandOver();
            self->ChangeState(OUTRO);
            self->Leave();
        });
}

// Returns whether there was a search to give up, by which callers decide whether to reload, to
// close or which message to show.
bool DuelsMatchStartPopup::AbandonMatch() {
    if (!IsMatching()) return false;
    _routines.StopAll();
    _matchmaking = nullptr;
    _matchingState.Set(DuelsMatchingState::SEARCHING);
    ChangeState(IDLE);
    return true;
}

// The interactions share one screen, entity and category, and differ only in their type and
// button.
void DuelsMatchStartPopup::PublishInteraction(InteractionType type, const Text& button) {
    ScreenInteractionEvent event;
    event.ScreenName = "duels";
    event.EntityName = "show_cooldown";
    event.ButtonName = button;
    event.InteractionCategory = "rewarded_video";
    event.InteractionType = EnumName(type);
    Service<IDataEventService>()->Publish(event);
}

}
