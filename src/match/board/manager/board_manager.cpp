/*
 * Runs the usual match by handing each state to the object that knows its work, such as Turn,
 * EndOfTurn, Sync, Opponent or Rounds. Loading binds the views, subscribes to events and adds the
 * console commands, then waits until the board's view is ready. From there on, callbacks from the
 * views and events go to the same objects, which change the state in turn. Unloading undoes this
 * in one go, because the views stay loaded for the next match and must not keep anything of this
 * one.
 */
#include "match/board/manager/board_manager.h"

#include "education/api/ftue_step.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/board_key.h"
#include "match/hud/definitions.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/ledger.h"
#include "match/hud/messages.h"
#include "match/hud/score_pip_vm.h"
#include "match/board/manager/timing.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/view/board_vm.h"
#include "match/board/view/typing_cursor.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/match_events.h"
#include "match/core/game_boosts.h"
#include "match/core/open_match.h"
#include "match/core/player_data.h"
#include "metagame/api/level_up_service.h"
#include "platform/network/api/network_events.h"
#include "sdk/ads/api/board_ads.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

using enum BoardManagerStates;

static std::map<GameMode, BoardManagerFactory::Maker> makersByMode;

// A second registration for the same mode replaces the first. It has to happen before a board of
// that mode is created, or the mode gets the plain BoardManager.
void BoardManagerFactory::Register(GameMode mode, Maker maker) {
    makersByMode[mode] = maker;
}

std::unique_ptr<BaseBoardManager> BoardManagerFactory::CreateBoardManagerOfType(
    GameMode mode, BoardModel& board, BoardViews views) {
    // The lookup asks contains() first, because the index operator alone would insert an empty
    // maker for an unknown mode, and calling that would crash.
    return makersByMode.contains(mode) ? makersByMode[mode](board, std::move(views))
                                       : std::make_unique<BoardManager>(board, std::move(views));
}

BoardManager::BoardManager(::Lexaro::BoardModel& board, BoardViews views)
    : BaseBoardManager(board, std::move(views)) {}

// Work that has to wait runs through StartInState(), so it ends as soon as another state is
// entered. The other cases run to their end within this call and may themselves change the state
// before it returns.
void BoardManager::StateChanged() {
    // This only ever pauses the toasts. Letting them appear again takes a separate call with
    // false.
    if (IsIn(LOADING, READY_SELF_PLAYER, OVERTIME, GAME_BONUS, ROUND_OVER, GAME_OVER)) SetToastsPaused(true);
    switch (State()) {
        case LOADING: return InitializeBoardObjects();
        case ROUND_START: return Rounds.GameRoundStart();
        case TIMED_ROUND_START: return StartInState(Rounds.GameTimedRoundStart());
        case INSTANT_ROUND_START: return Rounds.GameInstantRoundStart();
        case READY_SELF_PLAYER: return Turn.BeginTurn();
        case TILES_ANIMATE: return StartInState(EndOfTurn.AnimateWord());
        case TILES_CELEBRATION: return StartInState(EndOfTurn.CelebrateWord());
        case TILES_COMPLETE: return StartInState(EndOfTurn.RefillRack());
        case SHOW_AD: return EndOfTurn.ShowAd();
        case REWARDS_LEVEL_UP:
            // The lobby announces a new level, so there is nothing to show here.
            ChangeState(REWARDS_QUESTS);
            return;
        case REWARDS_QUESTS: return StartInState(EndOfTurn.RewardQuests());
        case CHECK_TRIGGER: return EndOfTurn.CheckTrigger();
        case END_TURN: return EndOfTurn.EndTurn();
        case SYNC: return StartInState(Sync.GameSync());
        case READY_OPPONENT_PLAYER: return Opponent.GameReadyOpponent();
        case ROUND_OVER: return Rounds.GameRoundOver();
        case OVERTIME: return Rounds.GameOvertime();
        case GAME_OVER: return StartInState(Rounds.GameOver());
        case REMATCH:
            Views.Board->ZoomOut();
            ChangeState(READY_SELF_PLAYER);
            return;
        case UNLOAD: return DestroyBoardObjects();
        // States such as LOADING_FINISHED have no work of their own. After loading, the match goes
        // on when the scene calls StartRound().
        default: return;
    }
}

Routine BoardManager::ShowResults() {
    Exit.ShowSummary();
    co_return;
}

// ---- Setting up and tearing down ----

void BoardManager::InitializeBoardObjects() {
    // An id of 0 means that there is no opponent's rack, and so no tile to download.
    if (const int opponent = Board.OwnerOfOpponentRack()) {
        Service<LexaroManifestService>()->DownloadOpponentTile(opponent);
    }
    // The rack stays hidden until the round starts.
    if (Board.IsMyTurn() && !Board.IsGameOver()) Board.Tiles.ToggleRack(true);
    GameService->RefreshUI();
    Rounds.ReadDeepLink();
    // The views are bound before the events and commands are set up, because their handlers use
    // the bound views and the board's model.
    BindViews();
    SubscribeToEvents();
    Coaching.Coach->Attach(this, Views.Panels.Get());
    _commands = AddBoardCommands(*this);
    SetRewardHeaderHidden(true);
    SetBottomInfoPanel();
    // Entering LOADING has already disabled the buttons, but before the footer and header were
    // bound to this match. So it is done once more.
    SetUIButtonsDisabled(true);
    UpdateBusyState();  // again, now that the views are bound
    // This has to stay last. If the board's view is ready, the routine goes on to LOADING_FINISHED
    // at once, and everything above must be done by then.
    StartInState(AwaitViews());
}

// The views outlive the manager, so their callbacks are wrapped in Guard() and do nothing after
// the match. Callbacks that return a value check for this themselves.
void BoardManager::BindViews() {
    Views.Header->PreInit();
    Views.Header->Bind(Hud.Header);
    Views.Header->RegisterCallbacks({this, &BaseBoardManager::TryLeaveBoard}, Guard([this] { OutOfTime(); }));
    Views.Header->RegisterButtonCallbacks(Guard([this] { Panels.ChatPress(); }));

    Views.History->RegisterCallback(
        Guard([this](Ref<DefinitionWindowModel> words) { Panels.DefineWords(words); }));
    Views.History->Bind(Hud.Ledger);

    auto& board = *Views.Board;
    // A new model for each match means that camera values set through the console end with the
    // match.
    board.Bind(Make<LexaroBoardModel>());
    board.InitTiles(Board);
    board.SetPermanentLock(!Game->CanZoom());
    // Guard() can't be used here, as its wrapper returns nothing. Without a manager the answer is
    // false, so no booster holds the view back.
    board.AreBoostersPendingToFinish = [self = Weak(this)] {
        return self && self->AreBoostersPendingToFinish();
    };
    board.RegisterCallback(Guard([this](ZoomState zoom) {
        Views.Footer->OnCameraZoomed(zoom == ZoomState::ZOOM_IN);
        Boosters.OnCameraZoomChanged(zoom == ZoomState::ZOOM_IN);
        Meter.OnZoomChanged(zoom == ZoomState::ZOOM_IN);
    }));
    board.RegisterTapCallback(Guard([this](int square) { Typing.OnSquareClicked(square); }));
    board.RegisterRackCallback(Guard([this](TileModel& tile) { Typing.OnRackTileClicked(tile); }));
    board.RegisterLongTapCallback(
        Guard([this](const std::vector<Text>& words) { Panels.OpenWordDefinition(words); }));
    // The cursor asks for its place through this function, and gets an empty one once the board is
    // unloaded.
    board.node->GetFirstInChildren<TypingCursor>(true)->FollowPlace([self = Weak(this)] {
        return self && !self->IsUnloaded() ? self->Typing.CursorPlace() : TypingCursor::Place();
    });

    Views.Footer->Bind(Hud.Footer);
    // The pass button chooses the entry of the menu, so both ways of passing stay the same.
    // Sharing uses Start() and not StartInState(), because a change of state during the zoom would
    // otherwise stop the routine before it reports that it is ready.
    Views.Footer->RegisterButtonCallbacks({
        .onSubmit = Guard([this] { Turn.PlayPress(); }),
        .onHamburger = Guard([this] { Panels.ToggleHamburgerPress(); }),
        .onShuffle = Guard([this](bool sort) { Turn.ShufflePress(sort); }),
        .onRecall = Guard([this] { Turn.RecallPress(); }),
        .onPass = Guard([this] { Panels.ChooseMenuEntryByKey(BoardKey::PassKey); }),
        .onGameLedger = Guard([this] { Panels.GameLedgerPress(); }),
        .onTileBagButton = Guard([this] { Panels.TileBagPress(); }),
        .onEOTT = Guard([this] { Turn.RecallTiles(nullptr, TileAnimationType::SNAP); }),
        .onViewBoardButton = Guard([this] { Exit.OnViewBoardFooter(); }),
        .onRematchButton = Guard([this] { Exit.OnRematchButton(); }),
        .onTournamentButton =
            Guard([this] { Service<IGameRoomsService>()->OpenTournament(Game->TournamentId); }),
        .onShare = Guard([this](Action<> ready) { Start(PrepareForScreenshot(ready)); }),
    });
    Views.Footer->Hydrate(Scholar.Model);

    Views.Message->Bind(Hud.Message);
    Views.Message->RegisterCallback(Guard([this] { Rounds.TimedRoundStartFinished(); }),
        Guard([this] { Rounds.TimedRoundOverFinished(); }),
        Guard([this](const Ref<PurchaseItemModel>& item) { Board.PrePurchaseSwapTurn(*item); }));
    Views.CurrentScorePip->Bind(Board.CurrentScorePip);
    Views.PreviousScorePip->Bind(Board.PreviousScorePip);
    Views.PreviousScorePip->Refresh();
    Views.WordPowerMeter->Bind(Meter.MeterModel);
    Views.WordPowerPip->Bind(Meter.WordPowerPip);
    Views.WordPowerPip->RegisterCallback(Guard([this] { Meter.OnPipSelected(); }));
}

// The handlers capture the manager directly, without a weak reference. That works because
// _connections is cleared before anything else when the board is unloaded.
void BoardManager::SubscribeToEvents() {
    using Flags = BoardManagerRefreshFlags;
    _connections += Board.Tiles.OnTileMove.Connect([this](const TileModel& tile) { Turn.OnTileMoved(tile); });
    _connections += Board.OnGameOver.Connect([this] { Rounds.RoundOver(); });
    _connections += GameService->Match()->OnNewRecord.Connect([this] {
        // The player has made a move on another device. Without a reset, the next word would be laid on an
        // outdated board.
        if (IsIn(READY_SELF_PLAYER) && Board.WasPlayedElsewhere()) Sync.ResetBoard();
    });
    _connections += Board.Boosts.OnReshuffle.Connect([this] { Turn.OnReshuffle(); });
    // The premium squares are only updated in modes that regenerate them and keep the same board.
    // In other modes, the squares stay as they are when the record changes.
    _connections += DomainEvents::RegisterDomainEventHandler<BoardUpdatedEvent>([this](auto&) {
        // In a mode that changes boards, the record already has the next board, which isn't shown yet.
        const bool isSameBoard = !GameModeExtensions::ShouldInstantUpdateTiles(Game->GameMode());
        if (isSameBoard && GameModeExtensions::ShouldRegenerateSquares(Game->GameMode())) {
            Board.Squares.UpdatePremiums(*Game->BoardLayout());
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<SquareUpdatedEvent>(
        [](auto& event) { event.Model->RaiseChange(); });
    _connections += DomainEvents::RegisterDomainEventHandler<FtueStepEvent>(
        [this](auto& event) { Tutorial.OnStep(event); });
    _connections += DomainEvents::RegisterDomainEventHandler<BeforeSceneTransitionEvent>(
        [this](auto&) { Tutorial.OnLeavingMatch(); });
    _connections += DomainEvents::RegisterDomainEventHandler<PushReceivedEvent>([this](auto& event) {
        if (event.ContentId == Board.GameId()) Refresh(Flags::None);
    });
    // An event without a game is meant for whichever board is shown. One that names a game resets
    // the board only if it is this game.
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardResetEvent>([this](auto& event) {
        if (!event.GameDetailDto || event.GameDetailDto->GameId == Board.GameId()) Sync.ResetBoard();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ProcessActionErrorEvent>(
        [this](auto&) { StartInState(Sync.ResetAfterRefusal()); });
    // Going offline needs nothing here. Coming back asks for what was missed meanwhile.
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& event) {
        if (event.IsOnline) Refresh(Flags::UsePolling);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        if (!event.IsPaused &&
            GameModeExtensions::ShouldRefreshBoardWhenComingFromBackground(Game->GameMode())) {
            Refresh(Flags::None);
        }
    });
    // The event comes with each change of the list, but the end of the turn is only told when the
    // last popup has closed.
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& event) {
        if (event.Popups.empty()) EndOfTurn.OnPopupsClosed();
    });
    _connections += PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& event) {
        // An open popup handles the back button itself.
        if (Service<IPopupsService>()->IsPopupOpen()) return;
        // This handler comes first, so it has to stop the event, or others would react to the same
        // press. With a popup open it returns before this line and the event travels on.
        event.stopPropagation = true;
        Panels.OnBackButton();
    });
}

Routine BoardManager::AwaitViews() {
    // If the view is ready, nothing is awaited and loading ends within the same call.
    if (!Views.Board->IsReady()) co_await Until([this] { return Views.Board->IsReady(); });
    ChangeState(LOADING_FINISHED);
}

// The scene may be being destroyed, too, so some of the views may already be gone.
void BoardManager::DestroyBoardObjects() {
    // Handlers and commands go first, so that nothing raised during the steps below reaches a
    // manager that is half torn down.
    _connections.Clear();
    _commands.Clear();
    Coaching.Coach->Attach(/*board=*/nullptr, /*panels=*/nullptr);
    SetRewardHeaderHidden(false);
    Board.StopWaitingForTurn();
    // The turns are dropped here, so a preview or a committed word can't be carried beyond the
    // match.
    Turn.Preview = Turn.CommittedTurn = nullptr;
    Service<ILoadingScreenService>()->StopLoading(this);
    Sync.CloseConnectionPopup();
    Panels.Unload();
    Scholar.Unload();
    Exchange.Unload();
    Exit.Unload();
    Boosters.DestroyBoostersVMs();
    if (auto message = Views.Message) {
        // The callbacks are removed before the message is cancelled and hidden, so that neither
        // can report a finished round to this manager.
        message->RegisterCallback(/*gameStartFinished=*/nullptr, /*gameOverFinished=*/nullptr);
        message->CancelDelayedStart();
        message->ChangeGameOverState(MessageStates::HIDDEN);
        message->Unbind();
    }
    if (auto footer = Views.Footer) {
        footer->HideTrayTotally();
        footer->HideBlackout();
        footer->Hydrate(nullptr);
        footer->Sharing.ClearScreenshot();
        footer->Unbind();
    }
    if (auto header = Views.Header) {
        header->GameRoundStatus(false);
        header->OnModelReset();
        header->Unbind();
    }
    if (Views.History) Views.History->Unbind();
    if (Views.WordDefinition) Views.WordDefinition->Close();
    if (Views.WordPowerMeter) Views.WordPowerMeter->Unbind();
    if (Views.WordPowerPip) Views.WordPowerPip->Unbind();
    for (auto& pip : {Views.CurrentScorePip, Views.PreviousScorePip}) {
        if (pip) pip->Unbind();
    }
    if (auto board = Views.Board) {
        board->SetDarkenBoard(false);
        board->Clear();
    }
    // UpdateBusyState() does nothing once the board is unloaded, so listeners that last heard
    // "busy" have to be told here that this is over.
    BoardBusyEvent::Raise(false);
    // The last step, as the scene may destroy the manager from the next frame on. It is also the
    // one change of state that is still allowed after UNLOAD.
    ChangeState(UNLOADING_FINISHED);
}

// ---- The screen ----

void BoardManager::UpdateBusyState() {
    if (IsUnloaded()) return;
    const bool isBusy = IsBusy();
    // A tile that is being carried is let go before the board locks. Otherwise the drag would go
    // on although the player may no longer move tiles.
    if (isBusy) Board.Tiles.CancelDrag();
    Board.Tiles.IsBusy.Set(isBusy);
    // An open escrow locks the view as well, but doesn't make the tiles busy, so they can still be
    // moved.
    Views.Board->SetLocked(isBusy || Board.Tiles.IsEscrowOpen);
    BoardBusyEvent::Raise(isBusy);
}

void BoardManager::SetBottomInfoPanel() {
    // The turn just played comes before the last one in the record. If there is neither, null is
    // passed on.
    auto turn = PlayedTurn();
    if (!turn) turn = Board.LastProcessedTurn();
    // In a round that the player has extended, the last turn is the one before the former end.
    const bool isFormerEnd = turn && turn->TurnType == TurnType::GAME_OVER && !Board.IsGameOver();
    GameService->SetPlayedTurn(isFormerEnd ? Service<ILexaroTurnService>()->GetLastNoticableTurn() : turn);
}

// The first group follows each call. The second is left alone while navigation is locked, so a new
// state that enables its buttons doesn't undo the lock.
void BoardManager::SetUIButtonsDisabled(bool disabled) {
    if (IsUnloaded()) return;
    auto& footer = *Views.Footer;
    footer.SetHamburgerDisabled(disabled);
    footer.SetGameLedgerDisabled(disabled);
    footer.SetShuffleRecallDisabled(disabled);
    footer.SetSubmitDisabled(disabled);
    footer.SetShareDisabled(disabled);
    // The other buttons lead away from the board, or are boosters. LockNavigation decides about them.
    if (_navigationalButtonsDisabled) return;
    SetEOTTDisabled(disabled);
    Views.Header->SetChatDisabled(disabled);
    Views.Header->SetBackButtonDisabled(disabled);
    // Passing false doesn't always enable this button: it stays disabled in timed games for two
    // and while a tutorial game is running.
    Views.Header->SetProfileButtonDisabled(disabled || HasRules(LexaroRulesType::TWO_PLAYER_TIMED) ||
        Service<ITriggerService>()->FtueGameRunning());
    GameService->Boosts().SetUIButtonsDisabled(disabled);
}

// False only means that the caller has no objection. The rules of the game or a locked feature
// still keep the button disabled.
void BoardManager::SetEOTTDisabled(bool disable) {
    Views.Footer->SetEOTTDisabled(disable || HasRules(LexaroRulesType::TWO_PLAYER_TIMED) ||
        Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::EOTT));
}

void BoardManager::LockNavigation(bool locked) {
    // Locks aren't counted. After two calls with true, a single call with false unlocks
    // everything, and a repeated call changes nothing.
    const bool wasLocked = std::exchange(_navigationalButtonsDisabled, locked);
    if (wasLocked == locked) return;
    if (locked) {
        Views.Footer->DisableNavigationalButtons();
        Views.Header->DisableNavigationalButtons();
    } else {
        Views.Footer->EnableNavigationalButtons();
        Views.Header->EnableNavigationalButtons();
    }
    // Done in both directions, so this button depends on the rules and the feature lock, not on
    // whether navigation is locked.
    SetEOTTDisabled(false);
    Panels.SetNavigationDisabled(locked);
    GameService->Boosts().SetEnabled(!locked);
}

void BoardManager::SetRewardHeaderHidden(bool isHidden) {
    Service<IRewardService> rewards;
    if (isHidden) {
        // A header that isn't visible is left alone and not remembered, so unloading won't show
        // one that this board didn't hide.
        if (!rewards->RewardHeaderModel()->IsVisible) return;
        _hasHiddenRewardHeader = true;
        rewards->SetDisplayLayer("Default");
        rewards->DecrementShow();
    } else if (std::exchange(_hasHiddenRewardHeader, false)) {
        rewards->RevertDisplayLayer();
        rewards->IncrementShow();
    }
}

void BoardManager::SetBoardDarken(bool enable) {
    Views.Board->SetDarkenBoard(enable);
}

void BoardManager::OnSquish(bool isAnimating) {
    Board.OnSquish(isAnimating);
    Meter.WordPowerPip.FinishAnimation();
}

void BoardManager::SetUITurnState(bool isSelf) {
    Panels.CloseAllVMs();
    SetBottomInfoPanel();
    GameService->RefreshUI();
    // Both bars of the header get the same state: to the right for the player, to the left for an
    // opponent.
    const auto bars = isSelf ? BarState::SLIDE_RIGHT : BarState::SLIDE_LEFT;
    Views.Header->ChangeBarState(bars, bars);
}

void BoardManager::ShowPlayerOnTurn(int userId, bool forceUser) {
    Views.Header->SetPlayerTurn(userId, forceUser);
    Hud.Footer->SetMultiplayerSubmitStatus(
        userId == Game->SelfUserId ? CurrentPlayer::SELF : CurrentPlayer::OPPONENT);
}

void BoardManager::SetToastsPaused(bool paused) {
    // The toast service is shared with the rest of the app. In modes that disable toasts, this
    // board neither pauses nor resumes it.
    if (!GameModeExtensions::ShouldDisableToasts(Game->GameMode())) {
        Service<IToastService>()->SetPaused(paused);
    }
}

Routine BoardManager::ZoomOut() {
    Awaited<void> zoomedOut;
    Views.Board->ChangeState(ZoomState::ZOOM_OUT, zoomedOut.Callback());
    // The callback may already have come during ChangeState(), and then there is no wait.
    // Otherwise the wait ends after ZoomLimit at the latest, so a callback that never comes can't
    // hold up the caller.
    if (!zoomedOut.Ready()) {
        co_await Until([zoomedOut] { return zoomedOut.Ready(); }, BoardTiming::ZoomLimit);
    }
}

// Loose tiles, the radar and the exchange are put away before the zoom, so they aren't in the
// picture. The callback comes last, also when the zoom has run into its time limit.
Routine BoardManager::PrepareForScreenshot(Action<> callback) {
    Turn.RecallTiles(nullptr, TileAnimationType::SNAP);
    Boosters.DisableRadarBoost();
    Exchange.ForceHide();
    co_await ZoomOut();
    callback();
}

// ---- The clock of a timed game ----

void BoardManager::StartTimer() {
    // The time is refreshed before the header's clock starts to run, so that it doesn't start from
    // an old value.
    GameService->RefreshTimer();
    Views.Header->TriggerTimerActive(true);
}

void BoardManager::StopTimer() {
    Views.Header->TriggerTimerActive(false);
}

bool BoardManager::IsOutOfTime() const {
    // In a game without a clock the header isn't asked at all, and the answer is false.
    return Game->IsGameTimed() && Views.Header->IsOutOfTime();
}

}
