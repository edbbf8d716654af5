#include "app/popups/api/toasts.h"
#include "education/api/onboarding_service.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/screen_follower.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/messages.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/view/board_vm.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/records/settings.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_model.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

using enum BoardManagerStates;
using namespace BoardTiming;

namespace {

bool IsAgainstPracticeBot(const BoardManager& manager) {
    auto opponent = manager.GameService->Opponent();
    return opponent && Service<IBotService>()->IsPracticeBot(opponent->UserId);
}

// Whether a clock is running, or the opponent is present in a live match and waits.
bool HasRunningClock(const BoardManager& manager) {
    return manager.Game->IsGameTimed() || ModeRules::HasPlayerClocks(manager.Game->GameMode()) ||
        Service<ILivePVPService>()->IsConnected();
}

// Whether a popup covers the board. In a wide window the chat stands beside the board and doesn't count. When
// the match is over it does count: the end of the match closes all popups, and the player may be writing.
bool IsCoveredByPopup() {
    Service<IPopupsService> popups;
    const bool isChatBeside = popups->PopupCount() == 1 &&
        popups->CurrentPopupName() == "ChatRoomPopupContent" && IsWide(*Service<IDisplayService>().Get());
    return popups->IsPopupOpen() && (!isChatBeside || Service<ILexaroTurnService>()->GetGameOverTurn());
}

// Whether the player may not know that it is their turn, because the scholar or a popup covers the match. The
// chat says it by itself.
bool IsOwnTurnHidden(const BoardManager& manager) {
    Service<ILexaroTurnService> turns;
    Service<IPopupsService> popups;
    const bool isHiddenByPopup =
        popups->IsPopupOpen() && popups->CurrentPopupName() != "ChatRoomPopupContent";
    return turns->IsMyTurn() && !turns->GetGameOverTurn() &&
        (isHiddenByPopup || manager.Scholar.Model->IsVisible());
}

void ShowTurnToast(BoardManager& manager) {
    const auto opponent = manager.GameService->Opponent();
    const auto player = opponent ? opponent->LexaroPlayerModel : nullptr;
    auto toast = Make<PlayerToastModel>();
    toast->ToastMessage = ToastMessage::OPPONENT_PLAYED_TURN;
    toast->MessageParameters = player ? player->DisplayName() : "TOAST_SOMEBODY"_text.Localize();
    toast->RefPlayer = player;
    toast->TestValid = [manager = Weak(&manager)] { return manager && IsOwnTurnHidden(*manager); };
    toast->WaitsForPlayer = true;
    toast->ToastSelected = manager.Guard([&manager] {
        Service<IPopupsService>()->DestroyAllPopups();
        manager.Scholar.Close();
    });
    Service<IToastService>()->ShowToast(toast);
}

}

double BoardSync::PollingDelay() const {
    if (GameModeExtensions::IsDuel(_manager.Game->GameMode())) {
        return Settings::GamePollingDelay("duels") / 1000.0;
    }
    return Settings::GamePollingDelay(IsAgainstPracticeBot(_manager) ? "bots" : "humans") / 1000.0;
}

double BoardSync::SyncDelay() const {
    return std::max(1.0, Settings::GamePollingDelay("sync-self") / 1000.0);
}

// ---- After the player's turn ----

// Waits until the player's turn is in the record, and then goes on to the next turn. Only a duel waits for
// the server here. In other modes the turn is in the record at once, and is sent when the server can be
// reached.
Routine BoardSync::GameSync() {
    auto& board = _manager.Board;
    auto turn = _manager.Turn.CommittedTurn;
    if (std::exchange(_refreshDeferred, false)) board.Refresh();
    if (!turn) co_return SyncComplete(true);
    // Ready once the record has the turn. Then it says whether the record agrees with the board.
    Awaited<bool> agreement;
    board.SyncLastTurn(turn, agreement.Callback());
    for (int waits = 0; !agreement.Ready(); ++waits) {
        if (waits > 0) Service<IGameDataService>()->TryPostPendingGameActions(board.GameId());
        if (waits > 1) {
            board.Refresh();
            ShowConnectionPopup(/*waitsForOpponent=*/false);
        }
        co_await Until([agreement] { return agreement.Ready(); }, SyncDelay());
    }
    auto finishSync = _manager.Guard([this, turn, recordAgrees = agreement.Result()] {
        if (_manager.IsIn(SYNC) && _manager.Turn.CommittedTurn == turn) SyncComplete(recordAgrees);
    });
    Service<ILexaroOnboardingService> onboarding;
    if (!onboarding->IsPlayingOnboardingTurns()) {
        co_return onboarding->TryShowFbPopupAfterOnboardingFinished(finishSync);
    }
    onboarding->PlayTurn();
    auto continueOnboarding = _manager.Guard([this, onboarding, finishSync] {
        if (onboarding->HasToForceEott()) {
            ForceTray();
        } else {
            finishSync();
        }
    });
    onboarding->TryShowConnectToFbPopup(
        [onboarding, continueOnboarding] { onboarding->TryShowPlayMultiFriendsPopup(continueOnboarding); });
}

// Lets a new player do nothing but start another game from the end-of-turn tray.
void BoardSync::ForceTray() {
    auto& footer = *_manager.Views.Footer;
    footer.DisableFooterButtons(true);
    footer.SetSubmitDisabled(true);  // otherwise the next update of the footer would enable Play again
    footer.SetEOTTDisabled(false);
    footer.ShowTray(false);
    Service<ITriggerService>()->CheckTrigger(Triggers::BoardEndOfTurnTrayTrigger);
}

void BoardSync::SyncComplete(bool recordAgrees) {
    CloseConnectionPopup();
    _manager.Turn.CommittedTurn = nullptr;
    Service<ILexaroOnboardingService> onboarding;
    onboarding->TryShowPlayButton();
    if (onboarding->IsPlayingOnboardingTurns()) {
        onboarding->DisableNavigationOutsideBoard();
    } else {
        onboarding->EnableNavigationOutsideBoard();
    }
    if (recordAgrees) return SwitchTurn();
    // The server has another history of this match, so the match is loaded again.
    _manager.GameService->Match()->RestartFrom(
        Service<IGameDataService>()->GetGameById(_manager.Board.GameId()));
}

void BoardSync::SwitchTurn() {
    auto& board = _manager.Board;
    bool isSelf = board.IsMyTurn() && !board.HasTurnToShow();
    _manager.Views.Footer->HideTrayTotally();
    if (_manager.GameService->IsMultiplayer()) {
        if (isSelf) {
            _manager.Views.Footer->ShowDPCChest();
        } else {
            _manager.Views.Footer->HideDPCChest();
        }
    }
    if (!board.IsGameOver()) _manager.StartTimer();
    if (isSelf) {
        _manager.Reenter(READY_SELF_PLAYER);
        ShowTurnMessage();
    } else if (board.HasTurnToShow() || (_manager.IsIn(SYNC) && !board.IsGameOver())) {
        _manager.StartInState(ShowTray());
    } else {
        _manager.Reenter(READY_OPPONENT_PLAYER);
    }
}

void BoardSync::ShowTurnMessage() {
    if (!_manager.IsIn(READY_SELF_PLAYER) || !_manager.Game->ShowTurnMessage) return;
    _manager.Views.Message->ChangeGameOverStateDelayed(
        MessageStates::INTRO, TurnMessageDelay, /*waitForEndFtue=*/true);
}

// Offers other games after a short wait. If the opponent has answered by then, the answer is shown instead.
Routine BoardSync::ShowTray() {
    // Keeps the button from flashing up when the opponent answers at once.
    _manager.SetEOTTDisabled(true);
    co_await PacedSeconds(ReplayDelay);
    _manager.SetEOTTDisabled(false);
    if (!_manager.Opponent.AnswersAtOnce()) OfferOtherGames();
    _manager.Reenter(READY_OPPONENT_PLAYER);
}

void BoardSync::OfferOtherGames() {
    Service<ITriggerService> triggers;
    const bool hasTime =
        !_manager.Board.HasTurnToShow() && !_manager.Board.Tiles.DirtyTiles && _manager.Turn.HasPlayedTurn;
    const bool isUndisturbed = !Service<IPopupsService>()->IsPopupOpen() && !triggers->FtueGameRunning() &&
        !_manager.Panels.IsBoardCovered();
    if (!_mayShowTray || !_manager.Game->ShouldShowEott() || !hasTime || !isUndisturbed) return;
    _mayShowTray = !IsAgainstPracticeBot(_manager);
    _manager.Views.Footer->ShowTray(true);
    triggers->CheckTrigger(Triggers::BoardEndOfTurnTrayTrigger);
}

// ---- Asking the server ----

void BoardSync::Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish) {
    auto& board = _manager.Board;
    const bool isPolling = int(flags) & int(BoardManagerRefreshFlags::UsePolling);
    const bool refreshesInOwnTurn = int(flags) & int(BoardManagerRefreshFlags::PendingServerRefresh);
    const bool isTimed = _manager.Game->IsGameTimed();
    // The board is gone, a tutorial is running, or a turn that is already known has to be shown first.
    const bool isIgnored =
        _manager.IsUnloaded() || board.OpponentTurnPending() || Service<ITriggerService>()->FtueGameRunning();
    if (isIgnored) {
        if (onFinish) onFinish();
        return;
    }
    const bool isSubmitting = _manager.Turn.CommittedTurn ||
        (_manager.IsIn(READY_SELF_PLAYER) && _manager.IsBusy() && !refreshesInOwnTurn);
    if (isSubmitting) {
        _refreshDeferred |= !isPolling;
        if (_manager.IsIn(SYNC)) board.Refresh();
    } else if (isTimed && _manager.IsIn(READY_OPPONENT_PLAYER)) {
        if (isPolling && _manager.IsOutOfTime()) ShowConnectionPopup(/*waitsForOpponent=*/true);
        BackgroundTurnPending(isPolling);
    } else if (isTimed && _manager.IsIn(READY_SELF_PLAYER)) {
        if (_manager.IsOutOfTime()) _manager.OutOfTime();
    } else if (isTimed || refreshesInOwnTurn || !board.IsMyTurn() || _manager.Rounds.IsFinishingRound()) {
        return board.Refresh(std::move(onFinish));
    }
    if (onFinish) onFinish();
}

// The player comes back to a timed game. Turns made in the meantime are laid on the board without animation,
// because the clock is running. With `polling`, the server is only asked for new turns.
void BoardSync::BackgroundTurnPending(bool polling) {
    if (polling) {
        _manager.Board.Refresh();
        return;
    }
    _manager.Board.StopWaitingForTurn();
    _manager.Views.Header->TriggerTimerPause(true);
    auto onLaid = _manager.Guard([this, inputBlock = Make<Connection>(_manager.BlockInput())](bool) {
        // Releases the board first: tiles that were set aside can't be laid again while it is busy.
        *inputBlock = {};
        _manager.Views.Header->TriggerTimerPause(false);
        if (!_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER) || _manager.Opponent.IsReplaying()) {
            return;
        }
        _manager.SetUITurnState(_manager.Board.IsMyTurn());
        SyncComplete(true);
    });
    _manager.Board.RefreshTurns(std::move(onLaid), /*snapUnprocessedTurns=*/true);
}

void BoardSync::ResetBoard() {
    const auto record = Service<ILexaroTurnService>()->GameDetailDto();
    // Even if the match is over on this board, it goes on when the server has refused the last move.
    const bool isMatchRunning = record && !record->IsGameOver();
    if (_manager.IsIn(GAME_OVER) || (_manager.IsIn(ROUND_OVER) && !isMatchRunning)) return;
    if (isMatchRunning) _manager.Rounds.AllowGameOverMessage();
    const bool hasRoundBegun = !_manager.IsIn(LOADING, LOADING_FINISHED, TIMED_ROUND_START);
    if (hasRoundBegun) _manager.StopRoutines();
    Service<ILoadingScreenService>()->StopLoading(&_manager);
    CloseConnectionPopup();
    _manager.Exchange.ForceHide();
    _manager.Panels.CloseAllVMs();
    _manager.Panels.CloseTooltip();
    _manager.Turn.ResetSquaresAndTiles();
    _manager.Typing.ForgetWord();
    _manager.Turn.Preview = _manager.Turn.CommittedTurn = nullptr;
    _manager.SetBoardDarken(false);
    _manager.Views.Header->IsLocalScoreAnimationLocked = false;
    _manager.Board.Rebuild();
    if (!hasRoundBegun) return;
    _manager.SetUITurnState(_manager.Board.IsMyTurn());
    _manager.StartTimer();
    _manager.Reenter(_manager.Board.IsMyTurn() ? READY_SELF_PLAYER : READY_OPPONENT_PLAYER);
}

// Called when the rules have refused an action. The code that tried it is still running, so the reset waits
// for the next frame. If that code changes the state or resets the board itself, this routine ends without
// doing anything.
Routine BoardSync::ResetAfterRefusal() {
    co_await NextFrame();
    ResetBoard();
}

// ---- When the server can't be reached ----

void BoardSync::ShowConnectionPopup(bool waitsForOpponent, Action<> onReconnect, Action<> onFail) {
    if (std::exchange(_connectionPopupShown, true)) return;
    using Type = NetworkTimeoutPopupContent::TimeoutType;
    auto type = waitsForOpponent && NetworkHealthHelper::IsInternetReachable() ? Type::WAITING_FOR_OPPONENT
                                                                               : Type::NO_CONNECTION;
    auto config = Make<NetworkTimeoutPopupContent::Config>(
        float(waitsForOpponent ? PollingDelay() : SyncDelay()), /*closeOnReconnect=*/true, type);
    config->CloseOnTimeout = bool(onFail);
    auto isAnswered = std::make_shared<bool>();
    auto markAnswered = [isAnswered](Action<> call) {
        return [isAnswered, call] {
            *isAnswered = true;
            if (call) call();
        };
    };
    config->OnButton =
        markAnswered(onFail ? onFail : _manager.Guard([this] { _manager.Exit.NavigateHome(); }));
    config->OnReconnected = markAnswered(std::move(onReconnect));
    config->OnClose = _manager.Guard([this, isAnswered, onFail] {
        const bool wasOpen = std::exchange(_connectionPopupShown, false);
        // A link has removed the popup without an answer, but the board still waits for one.
        if (wasOpen && !*isAnswered && onFail) onFail();
    });
    Service<IPopupsService>()->OpenPopup(config);
}

void BoardSync::CloseConnectionPopup() {
    if (std::exchange(_connectionPopupShown, false)) Service<IPopupsService>()->DestroyAllPopups();
}

// ---- The opponent's turn ----

void OpponentsTurn::GameReadyOpponent() {
    auto& board = _manager.Board;
    _manager.SetToastsPaused(false);
    _manager.Tutorial.OnOpponentsTurn();
    if (board.IsGameOver() && !board.HasTurnToShow()) return _manager.Rounds.RoundOver();
    _manager.GameService->RefreshUI();
    // Another player's word may have changed the score of the laid tiles.
    if (board.Tiles.DirtyTiles) _manager.Turn.UpdateTurnAttempt();
    if (IsPlayerWatching()) {
        _manager.StartInState(HoldBackOffers());
    } else {
        _manager.Scholar.Offer();
    }
    if (_manager.Sync.PollingDelay() > 0) _manager.StartInState(PollServer());
    _manager.StartInState(AwaitTurn());
}

// Whether the buttons below the board should be left alone for a while, because the player is looking at the
// board. That is so right after the player's turn, and when a computer opponent is about to answer.
bool OpponentsTurn::IsPlayerWatching() const {
    if (Service<ITriggerService>()->FtueGameRunning() || _manager.Views.Footer->GameTrayIsVisible()) {
        return false;
    }
    return AnswersAtOnce() || _manager.Turn.HasPlayedTurn;
}

// Whether all opponents are computer players, who answer at once.
bool OpponentsTurn::AnswersAtOnce() const {
    // In a tutorial's match, the tutorial decides what is shown.
    if (Service<ITriggerService>()->FtueGameRunning()) return false;
    return std::ranges::all_of(_manager.GameService->Players(), [](auto& player) {
        return player->IsSelf || (player->LexaroPlayerModel && player->LexaroPlayerModel->IsHiddenBot());
    });
}

Routine OpponentsTurn::HoldBackOffers() {
    _manager.Scholar.Withdraw();
    _manager.SetEOTTDisabled(true);
    co_await Seconds(QuickAnswerTime);
    if (IsReplaying()) co_return;
    _manager.SetEOTTDisabled(false);
    _manager.Scholar.Offer();
    // For other opponents, BoardSync has done this at the beginning of their turn.
    if (AnswersAtOnce()) _manager.Sync.OfferOtherGames();
}

Routine OpponentsTurn::PollServer() {
    while (true) {
        double wait = _manager.Sync.PollingDelay();
        if (_manager.HasRules(LexaroRulesType::TWO_PLAYER_TIMED)) {
            const double secondsLeft =
                (_manager.Game->MaxTurnTime - Clock::Instance()->ServerTime()).TotalSeconds();
            wait = std::max(1.0, std::min(wait, secondsLeft));
        }
        co_await Seconds(wait);
        if (!IsReplaying()) _manager.Refresh(BoardManagerRefreshFlags::UsePolling);
    }
}

// Waits until the opponent's turn can be shown. Popups and panels that the player has opened stay open, and
// nothing is shown behind them. If a clock is running, however, panels are closed, and a sound calls the
// player back from a popup or the scholar. A toast follows for players who don't hear it.
Routine OpponentsTurn::AwaitTurn() {
    auto& board = _manager.Board;
    Service<ILexaroTurnService> turns;
    auto isCovered = [&] {
        return _manager.Scholar.Model->IsVisible() || _manager.Tutorial.IsExplaining() ||
            (_manager.Panels.IsBoardCovered() && !HasRunningClock(_manager)) ||
            (IsCoveredByPopup() && !_manager.Sync.IsConnectionPopupShown());
    };
    auto isFree = [&] {
        // Both keep the board busy until the player closes them.
        const bool isPanelOpen =
            _manager.Panels.IsChoosingBlankLetter() || _manager.Scholar.Model->IsVisible();
        return !_manager.IsBusy() || (isPanelOpen && HasRunningClock(_manager));
    };
    auto hasNews = [&] { return isFree() && (board.HasTurnToShow() || turns->GetGameOverTurn()); };
    while (isCovered() || !hasNews()) {
        co_await Until([&] { return isCovered() || hasNews(); });
        if (!isCovered()) break;
        co_await Until([&] { return !isCovered() || (HasRunningClock(_manager) && hasNews()); });
        if (isCovered()) {
            LexaroAudioConfig::PlaySound(LexaroAudioType::OpponentTile);
            co_await Until([&] { return !isCovered(); }, TimeToHearTurn);
            // The toast on the screen may be the last warning about another match. But it may also stay until
            // the player presses something, or be hidden by the popup.
            co_await Until([&] { return !isCovered() || !Service<IToastService>()->ToastVisible(); },
                TimeToReadOtherToast);
            if (IsOwnTurnHidden(_manager)) ShowTurnToast(_manager);
        }
        co_await Until([&] { return !isCovered(); });
        co_await PacedSeconds(PauseAfterPopups);
    }
    _manager.Sync.CloseConnectionPopup();
    _manager.Panels.CloseAllVMs();
    _manager.StopTimer();
    board.GetOpponentsTurn([this](const Ref<LexaroTurnData>& turn) {
        if (turn->TurnType == TurnType::GAME_OVER) {
            _manager.Rounds.RoundOver();
        } else if (turn->CurrentPlayer() == CurrentPlayer::SELF) {
            // The player has made this turn on another device.
            _manager.Sync.ResetBoard();
        } else {
            _replay = _manager.Start(ReplayTurn(turn));
        }
    });
}

Routine OpponentsTurn::ReplayTurn(Ref<LexaroTurnData> turn) {
    auto& board = _manager.Board;
    auto& header = *_manager.Views.Header;
    const bool isMultiplayer = _manager.GameService->IsMultiplayer();
    // Each opponent's turn is shown with that player's tile style.
    if (isMultiplayer && turn->PlayerData) {
        Service<LexaroManifestService>()->DownloadOpponentTile(turn->PlayerData->UserId);
    }
    Service<IDisplayService>()->EnableHighFPS(6);
    _manager.SetUIButtonsDisabled(true);
    const auto inputBlock = _manager.BlockInput();
    // Forgets letters that were typed but have laid no tile. They aren't the beginning of the next word.
    if (!board.Tiles.DirtyTiles && _manager.Turn.Preview) _manager.Typing.Cancel();
    _manager.Views.Board->ZoomOut();
    const bool slidesIn = isMultiplayer && header.GetOpponentBarState() != BarState::SLIDE_LEFT;
    header.ChangeBarState(BarState::HIDDEN, slidesIn ? BarState::SLIDE_FROM_LEFT : BarState::SLIDE_LEFT);
    _manager.ShowPlayerOnTurn(turn->PlayerData->UserId, /*forceUser=*/true);
    AnnounceTurn(turn);
    // If each player has a clock, the player's own time is already running, so the turn is shown quickly.
    const bool isInHurry = ModeRules::HasPlayerClocks(_manager.Game->GameMode()) && !board.IsGameOver();
    co_await PacedSeconds(isInHurry ? QuickReplayTime : turn->CalculateTimeDelay());

    board.EndOpponentsTurn();
    _manager.SetBottomInfoPanel();
    if (board.IsGameOver() && !board.HasTurnToShow()) co_return _manager.Rounds.RoundOver();
    // The header now counts the tiles of the next opponent.
    if (isMultiplayer) Service<LexaroManifestService>()->DownloadOpponentTile(board.OwnerOfOpponentRack());
    if (!isInHurry) co_await PacedSeconds(PauseAfterReplay);
    if (isMultiplayer && turn->TurnType != TurnType::MULTIPLAYER_LEAVE_OUT_OF_TURN) {
        header.ChangeBarState(BarState::HIDDEN, BarState::SLIDE_RIGHT);
        co_await PacedSeconds(PauseBetweenOpponents);
    }
    if (!_manager.IsIn(READY_OPPONENT_PLAYER)) co_return;  // the player has given up in the meantime

    if (!board.HasTurnToShow()) {
        _manager.ShowPlayerOnTurn(board.Rules().Game->CurrentPlayerId);
        if (board.IsMyTurn()) header.ChangeBarState(BarState::SLIDE_RIGHT, BarState::SLIDE_RIGHT);
    }
    _manager.Sync.SyncComplete(true);
}

// Shows a message for a turn that laid no tiles, such as a pass or a swap.
void OpponentsTurn::AnnounceTurn(const Ref<LexaroTurnData>& turn) {
    if (turn->TurnType == TurnType::PLAY) return;
    if (!turn->IsCompleteTurn()) {
        return _manager.Views.Message->ShowPlayerLeftMessage(turn->PlayerData->LexaroPlayerModel);
    }
    _manager.Hud.Message->Refresh(/*data=*/nullptr, turn, /*roundOver=*/false, /*hasToReshuffle=*/false);
    _manager.Views.Message->ChangeGameOverState(MessageStates::INTRO);
}

}
