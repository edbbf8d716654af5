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

bool PlaysPracticeBot(const BoardManager& manager) {
    auto opponent = manager.GameService->Opponent();
    return opponent && Service<IBotService>()->IsPracticeBot(opponent->UserId);
}

// For whoever is on turn; or somebody waits who is there, too.
bool RunsClock(const BoardManager& manager) {
    return manager.Game->IsGameTimed() || ModeRules::HasPlayerClocks(manager.Game->GameMode()) ||
        Service<ILivePVPService>()->IsConnected();
}

// In a wide window the chat stands beside the board. Only the end of a match would take it from whoever writes.
bool IsUnderPopup() {
    Service<IPopupsService> popups;
    const bool isBeside = popups->PopupCount() == 1 && popups->CurrentPopupName() == "ChatRoomPopupContent" &&
        IsWide(*Service<IDisplayService>().Get());
    return popups->IsPopupOpen() && (!isBeside || Service<ILexaroTurnService>()->GetGameOverTurn());
}

}

double BoardSync::PollingDelay() const {
    if (GameModeExtensions::IsDuel(_manager.Game->GameMode())) {
        return Settings::GamePollingDelay("duels") / 1000.0;
    }
    return Settings::GamePollingDelay(PlaysPracticeBot(_manager) ? "bots" : "humans") / 1000.0;
}

double BoardSync::SyncDelay() const {
    return std::max(1.0, Settings::GamePollingDelay("sync-self") / 1000.0);
}

// ---- After the player's turn ----

// Only a duel waits for the server here. Any other turn is safe on the device, and goes out when it can.
Routine BoardSync::GameSync() {
    auto& board = _manager.Board;
    auto turn = _manager.Turn.Committed;
    if (std::exchange(_refreshDeferred, false)) board.Refresh();
    if (!turn) co_return SyncComplete(true);
    auto found = std::make_shared<std::optional<bool>>();
    board.SyncLastTurn(turn, [found](bool agreed) { *found = agreed; });
    for (int waits = 0; !*found; ++waits) {
        if (waits > 0) Service<IGameDataService>()->TryPostPendingGameActions(board.GameId());
        if (waits > 1) board.Refresh(), ShowConnectionPopup(false);
        co_await Until([found] { return found->has_value(); }, SyncDelay());
    }
    auto complete = _manager.Guard([this, turn, found] {
        if (_manager.IsIn(SYNC) && _manager.Turn.Committed == turn) SyncComplete(**found);
    });
    Service<ILexaroOnboardingService> onboarding;
    if (!onboarding->IsPlayingOnboardingTurns()) {
        co_return onboarding->TryShowFbPopupAfterOnboardingFinished(complete);
    }
    onboarding->PlayTurn();
    auto goOn = _manager.Guard([this, onboarding, complete] {
        if (onboarding->HasToForceEott()) {
            ForceTray();
        } else {
            complete();
        }
    });
    onboarding->TryShowConnectToFbPopup(
        [onboarding, goOn] { onboarding->TryShowPlayMultiFriendsPopup(goOn); });
}

// A new player is to begin another game before this one goes on.
void BoardSync::ForceTray() {
    auto& footer = *_manager.Views.Footer;
    footer.DisableFooterButtons(true);
    footer.SetEOTTDisabled(false);
    footer.ShowTray(false);
    Service<ITriggerService>()->CheckTrigger(Triggers::BoardEndOfTurnTrayTrigger);
}

void BoardSync::SyncComplete(bool foundTurn) {
    CloseConnectionPopup();
    _manager.Turn.Committed = nullptr;
    Service<ILexaroOnboardingService> onboarding;
    onboarding->TryShowPlayButton();
    if (onboarding->IsPlayingOnboardingTurns()) {
        onboarding->DisableNavigationOutsideBoard();
    } else {
        onboarding->EnableNavigationOutsideBoard();
    }
    if (foundTurn) return SwitchTurn();
    _manager.GameService->Match()->StartAgain(
        Service<IGameDataService>()->GetGameById(_manager.Board.GameId()));
}

void BoardSync::SwitchTurn() {
    auto& board = _manager.Board;
    bool isSelf = board.IsMyTurn() && !board.HasTurnToShow();
    _manager.Views.Footer->HideTrayTotally();
    if (_manager.GameService->IsMultiplayer()) {
        isSelf ? _manager.Views.Footer->ShowDPCChest() : _manager.Views.Footer->HideDPCChest();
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
    _manager.Views.Message->ChangeGameOverStateDelayed(MessageStates::INTRO, TurnMessage, true);
}

// After a breath, in which a quick opponent has answered: then there is no time for other games.
Routine BoardSync::ShowTray() {
    _manager.SetEOTTDisabled(true);  // nothing that is gone at once
    co_await Dwell(BeforeReplay);
    _manager.SetEOTTDisabled(GameModeExtensions::IsDuel(_manager.Game->GameMode()));
    if (!_manager.Opponent.AnswersAtOnce()) OfferOtherGames();
    _manager.Reenter(READY_OPPONENT_PLAYER);
}

void BoardSync::OfferOtherGames() {
    Service<ITriggerService> triggers;
    bool hasTime =
        !_manager.Board.HasTurnToShow() && !_manager.Board.Tiles.DirtyTiles && _manager.Turn.TurnPlayed;
    bool isUndisturbed = !Service<IPopupsService>()->IsPopupOpen() && !triggers->FtueGameRunning() &&
        !_manager.Panels.IsCovered();
    if (!_showsTray || !_manager.Game->ShouldShowEott() || !hasTime || !isUndisturbed) return;
    _showsTray = !PlaysPracticeBot(_manager);
    _manager.Views.Footer->ShowTray(true);
    triggers->CheckTrigger(Triggers::BoardEndOfTurnTrayTrigger);
}

// ---- Asking the server ----

void BoardSync::Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish) {
    auto& board = _manager.Board;
    bool polling = int(flags) & int(BoardManagerRefreshFlags::UsePolling);
    bool insists = int(flags) & int(BoardManagerRefreshFlags::PendingServerRefresh);
    bool isTimed = _manager.Game->IsGameTimed();
    if (_manager.IsUnloaded() || board.OpponentTurnPending() ||
        Service<ITriggerService>()->FtueGameRunning()) {
        // What is known has to be shown first.
    } else if (_manager.Turn.Committed ||
        (_manager.IsIn(READY_SELF_PLAYER) && _manager.IsBusy() && !insists)) {
        _refreshDeferred |= !polling;
        if (_manager.IsIn(SYNC)) board.Refresh();
    } else if (isTimed && _manager.IsIn(READY_OPPONENT_PLAYER)) {
        if (polling && _manager.IsOutOfTime()) ShowConnectionPopup(true);
        BackgroundTurnPending(polling);
    } else if (isTimed && _manager.IsIn(READY_SELF_PLAYER)) {
        if (_manager.IsOutOfTime()) _manager.OutOfTime();
    } else if (isTimed || insists || !board.IsMyTurn() || _manager.Rounds.IsRoundOverStarted()) {
        return board.Refresh(std::move(onFinish));
    }
    if (onFinish) onFinish();
}

// Who was away from a timed game has no time to watch what happened meanwhile.
void BoardSync::BackgroundTurnPending(bool polling) {
    if (polling) return _manager.Board.Refresh();
    _manager.Board.StopWaiting();
    _manager.Views.Header->TriggerTimerPause(true);
    _manager.Board.RefreshTurns(_manager.Guard([this, hold = Make<Connection>(_manager.Hold())](bool) {
        *hold = {};  // or what was set aside could not be laid again
        _manager.Views.Header->TriggerTimerPause(false);
        if (!_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER) || _manager.Opponent.IsReplaying()) {
            return;
        }
        _manager.SetUITurnState(_manager.Board.IsMyTurn());
        SyncComplete(true);
    }),
        true);
}

void BoardSync::Reset() {
    const auto record = Service<ILexaroTurnService>()->GameDetailDto();
    // although it was over here: the server has refused the last move
    const bool goesOn = record && !record->IsGameOver();
    if (_manager.IsIn(GAME_OVER) || (_manager.IsIn(ROUND_OVER) && !goesOn)) return;
    if (goesOn) _manager.Rounds.GoOn();
    bool hasBegun = !_manager.IsIn(LOADING, LOADING_FINISHED, TIMED_ROUND_START);
    if (hasBegun) _manager.StopRoutines();
    Service<ILoadingScreenService>()->StopLoading(&_manager);
    CloseConnectionPopup();
    _manager.Exchange.ForceHide();
    _manager.Panels.CloseAllVMs();
    _manager.Panels.CloseTooltip();
    _manager.Turn.ResetSquaresAndTiles();
    _manager.Typing.EndWord();
    _manager.Turn.Preview = _manager.Turn.Committed = nullptr;
    _manager.SetBoardDarken(false);
    _manager.Views.Header->IsLocalScoreAnimationLocked = false;
    _manager.Board.Reinit();
    if (!hasBegun) return;
    _manager.SetUITurnState(_manager.Board.IsMyTurn());
    _manager.StartTimer();
    _manager.Reenter(_manager.Board.IsMyTurn() ? READY_SELF_PLAYER : READY_OPPONENT_PLAYER);
}

// The rules have refused an action. Who made it is still at work; if he doesn't bring the board up to date himself, it is done here.
Routine BoardSync::ResetAfterRefusal() {
    co_await NextFrame();
    Reset();
}

// ---- When a timed game has lost the server ----

void BoardSync::ShowConnectionPopup(bool waitsForOpponent, Action<> onReconnect, Action<> onFail) {
    if (std::exchange(_connectionPopupShown, true)) return;
    using Type = NetworkTimeoutPopupContent::TimeoutType;
    auto type = waitsForOpponent && NetworkHealthHelper::IsInternetReachable() ? Type::WAITING_FOR_OPPONENT
                                                                               : Type::NO_CONNECTION;
    auto config = Make<NetworkTimeoutPopupContent::Config>(
        float(waitsForOpponent ? PollingDelay() : SyncDelay()), true, type);
    config->CloseOnTimeout = bool(onFail);
    auto isAnswered = std::make_shared<bool>();
    auto answer = [isAnswered](Action<> call) {
        return [isAnswered, call] {
            *isAnswered = true;
            if (call) call();
        };
    };
    config->OnButton = answer(onFail ? onFail : _manager.Guard([this] { _manager.Exit.NavigateHome(); }));
    config->OnReconnected = answer(std::move(onReconnect));
    config->OnClose = _manager.Guard([this, isAnswered, onFail] {
        const bool wasOurs = std::exchange(_connectionPopupShown, false);
        // a link has taken it away: the board waits for its answer all the same
        if (wasOurs && !*isAnswered && onFail) onFail();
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
    // another's word may have changed what they score
    if (board.Tiles.DirtyTiles) _manager.Turn.UpdateTurnAttempt();
    if (IsQuiet()) {
        _manager.StartInState(Idle());
    } else {
        _manager.Scholar.Offer();
    }
    if (_manager.Sync.PollingDelay() > 0) _manager.StartInState(Poll());
    _manager.StartInState(Await());
}

// Right after his word the player looks at the board: what stands below it is left alone, unless the tray has opened.
bool OpponentsTurn::IsQuiet() const {
    if (Service<ITriggerService>()->FtueGameRunning() || _manager.Views.Footer->GameTrayIsVisible()) {
        return false;
    }
    return AnswersAtOnce() || _manager.Turn.TurnPlayed;
}

// Where only computers play against him.
bool OpponentsTurn::AnswersAtOnce() const {
    if (Service<ITriggerService>()->FtueGameRunning()) return false;  // a lesson says what is there
    return std::ranges::all_of(_manager.GameService->Players(), [](auto& player) {
        return player->IsSelf || (player->LexaroPlayerModel && player->LexaroPlayerModel->IsHiddenBot());
    });
}

Routine OpponentsTurn::Idle() {
    _manager.Scholar.Withdraw();
    _manager.SetEOTTDisabled(true);
    co_await Seconds(QuickAnswer);
    if (IsReplaying()) co_return;
    _manager.SetEOTTDisabled(false);
    _manager.Scholar.Offer();
    if (AnswersAtOnce()) _manager.Sync.OfferOtherGames();  // the others' turn began with it
}

Routine OpponentsTurn::Poll() {
    while (true) {
        double wait = _manager.Sync.PollingDelay();
        if (_manager.Plays(LexaroRulesType::TWO_PLAYER_TIMED)) {
            wait = std::max(1.0,
                std::min(
                    wait, (_manager.Game->MaxTurnTime - Clock::Instance()->ServerTime()).TotalSeconds()));
        }
        co_await Seconds(wait);
        if (!IsReplaying()) _manager.Refresh(BoardManagerRefreshFlags::UsePolling);
    }
}

// Nothing is shown behind a popup or a panel, and none is taken from whoever is at it. Only a running clock calls him back: from a
// popup, where he may be writing, by a sound.
Routine OpponentsTurn::Await() {
    auto& board = _manager.Board;
    Service<ILexaroTurnService> turns;
    auto isCovered = [&] {
        return _manager.Scholar.Model->IsVisible() || _manager.Tutorial.IsExplaining() ||
            (_manager.Panels.IsCovered() && !RunsClock(_manager)) ||
            (IsUnderPopup() && !_manager.Sync.IsConnectionPopupShown());
    };
    auto isFree = [&] { return !_manager.IsBusy() || (_manager.Panels.IsChoosing() && RunsClock(_manager)); };
    auto hasNews = [&] { return isFree() && (board.HasTurnToShow() || turns->GetGameOverTurn()); };
    while (isCovered() || !hasNews()) {
        co_await Until([&] { return isCovered() || hasNews(); });
        if (!isCovered()) break;
        co_await Until([&] { return !isCovered() || (RunsClock(_manager) && hasNews()); });
        if (isCovered()) LexaroAudioConfig::PlaySound(LexaroAudioType::OpponentTile);
        co_await Until([&] { return !isCovered(); });
        co_await Dwell(AfterPopups);
    }
    _manager.Sync.CloseConnectionPopup();
    _manager.Panels.CloseAllVMs();
    _manager.StopTimer();
    board.GetOpponentsTurn([this](const Ref<LexaroTurnData>& turn) {
        if (turn->TurnType == TurnType::GAME_OVER) _manager.Rounds.RoundOver();
        // made on another device
        else if (turn->CurrentPlayer() == CurrentPlayer::SELF) {
            _manager.Sync.Reset();
        } else {
            _replay = _manager.Start(Replay(turn));
        }
    });
}

Routine OpponentsTurn::Replay(Ref<LexaroTurnData> turn) {
    auto& board = _manager.Board;
    auto& header = *_manager.Views.Header;
    bool isMultiplayer = _manager.GameService->IsMultiplayer();
    // his tiles are the next
    if (isMultiplayer && turn->PlayerData) {
        Service<LexaroManifestService>()->DownloadOpponentTile(turn->PlayerData->UserId);
    }
    Service<IDisplayService>()->EnableHighFPS(6);
    _manager.SetUIButtonsDisabled(true);
    const auto hold = _manager.Hold();
    // it is no beginning of his next word
    if (!board.Tiles.DirtyTiles && _manager.Turn.Preview) _manager.Typing.Cancel();
    _manager.Views.Board->ZoomOut();
    bool slidesIn = isMultiplayer && header.GetOpponentBarState() != BarState::SLIDE_LEFT;
    header.ChangeBarState(BarState::HIDDEN, slidesIn ? BarState::SLIDE_FROM_LEFT : BarState::SLIDE_LEFT);
    _manager.ShowPlayerOnTurn(turn->PlayerData->UserId, true);
    Announce(turn);
    // his own time runs already
    const bool isPressed = ModeRules::HasPlayerClocks(_manager.Game->GameMode());
    co_await Dwell(isPressed ? TilesLanding : turn->CalculateTimeDelay());

    board.EndOpponentsTurn();
    _manager.SetBottomInfoPanel();
    if (board.IsGameOver() && !board.HasTurnToShow()) co_return _manager.Rounds.RoundOver();
    if (!isMultiplayer) _manager.SetUIButtonsDisabled(false);
    if (!isPressed) co_await Dwell(AfterReplay);
    if (isMultiplayer && turn->TurnType != TurnType::MULTIPLAYER_LEAVE_OUT_OF_TURN) {
        header.ChangeBarState(BarState::HIDDEN, BarState::SLIDE_RIGHT);
        co_await Dwell(NextOpponent);
    }
    if (!_manager.IsIn(READY_OPPONENT_PLAYER)) co_return;  // the player has given up meanwhile

    if (!board.HasTurnToShow()) {
        _manager.ShowPlayerOnTurn(board.Rules().Game->CurrentPlayerId);
        _manager.SetUIButtonsDisabled(false);
        if (board.IsMyTurn()) header.ChangeBarState(BarState::SLIDE_RIGHT, BarState::SLIDE_RIGHT);
    }
    _manager.Sync.SyncComplete(true);
}

// What laid no tiles is said in words.
void OpponentsTurn::Announce(const Ref<LexaroTurnData>& turn) {
    if (turn->TurnType == TurnType::PLAY) return;
    if (!turn->IsCompleteTurn()) {
        return _manager.Views.Message->ShowPlayerLeftMessage(turn->PlayerData->LexaroPlayerModel);
    }
    _manager.Hud.Message->Refresh(nullptr, turn, false, false);
    _manager.Views.Message->ChangeGameOverState(MessageStates::INTRO);
}

}
