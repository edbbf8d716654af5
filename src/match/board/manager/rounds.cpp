/*
 * Takes a round from its start to its results. StartRound picks one of three starting states, and
 * each way in ends with Sync.SyncComplete, which hands over to play. RoundOver starts EndRound,
 * which waits for the board to come to rest before it enters ROUND_OVER; StateAfterRound then
 * chooses between OVERTIME, from which ExtendRound can lead back to play, and GAME_OVER, where the
 * game is closed and its results are shown. Timers and purchases can answer late, so several
 * methods check the current state before they act.
 */
#include "education/api/onboarding_service.h"
#include "framework/assets/api/audio_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/messages.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/core/api/game_modes.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "modes/api/arena_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/round_extension_service.h"
#include "platform/games/api/deep_link_service.h"

namespace Lexaro {

using enum BoardManagerStates;

// ---- The beginning ----

void Rounds::ReadDeepLink() {
    // Only noted here; the chat is opened by GameRoundStart, when the board is ready for it. A
    // missing link counts as no request.
    auto link = Service<IDeepLinkService>()->GetDeepLink();
    _opensChat = link && link->LastArgument() == "CHAT";
}

void Rounds::StartRound() {
    Service<IDisplayService>()->EnableHighFPS(1);
    if (_manager.Game->IsGameTimed()) Service<IMinigameMusic>()->PlayIntro();
    if (GameModeExtensions::ShouldDefaultRoundStart(_manager.Game->GameMode())) {
        _manager.ChangeState(ROUND_START);
    } else {
        // A player who rejoins a match skips the intro.
        _manager.ChangeState(_manager.GameService->IsRejoined ? INSTANT_ROUND_START : TIMED_ROUND_START);
    }
}

void Rounds::GameRoundStart() {
    auto& board = _manager.Board;
    Service<INavigationService> navigation;
    navigation->ClearBackNavigationView();
    board.PreviousScorePip.ChangeState(ScorePipAnimationStates::FORCE_IDLE);
    _manager.OnSquish(false);
    // The request is used up here, so a later round start doesn't open the chat again.
    if (std::exchange(_opensChat, false)) navigation->Navigate(NavigationViews::POPUP_GAME_CHAT);
    board.Tiles.ToggleRack(false);
    _manager.SetUIButtonsDisabled(false);
    if (!board.OpponentTurnPending() && !board.IsGameOver()) {
        _manager.Views.Header->GameRoundStatus(true);
        _manager.Views.Header->TriggerTurnIndicator();
    }
    // As long as an opponent's turn waits to be shown, its player is presented as the one on turn,
    // although the rules may already name the next.
    auto pendingTurn = board.OpponentTurnPending();
    _manager.ShowPlayerOnTurn(
        pendingTurn ? pendingTurn->PlayerData->UserId : board.Rules().Game->CurrentPlayerId);
    if (!Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns()) {
        Service<ITriggerService>()->CheckTrigger(Triggers::EnterGameBoard);
    }
    _manager.Sync.SyncComplete(true);
}

Routine Rounds::GameTimedRoundStart() {
    _manager.Views.Message->ChangeGameStartState(GameStartStates::INTRO);
    if (_manager.Views.Message->PrePurchaseUpsellType() == PrePurchaseUpsellType::RACK_SWAP) {
        _manager.Board.Tiles.ToggleRack(false);
    }
    // The state may have changed during this wait. TimedRoundStartFinished checks it, so a start
    // that has been overtaken doesn't complete the sync again.
    co_await Seconds(BoardTiming::MessageLimit);
    GameInstantRoundStart();
}

void Rounds::GameInstantRoundStart() {
    _manager.Views.Message->ChangeGameStartState(GameStartStates::HIDDEN);
    TimedRoundStartFinished();
}

void Rounds::TimedRoundStartFinished() {
    if (!_manager.IsIn(TIMED_ROUND_START, INSTANT_ROUND_START)) return;
    _manager.Board.Tiles.ToggleRack(false);
    _manager.Views.Header->TriggerTurnIndicator();
    _manager.Sync.SyncComplete(true);
}

// ---- The end ----

void Rounds::RoundOver() {
    // The search for a live match goes on, and opens that match when it finds one.
    if (Service<ILivePVPService>()->IsSearchingForMatch()) return;
    // May be called repeatedly: while EndRound is running, or once the round is past its end,
    // further calls do nothing.
    if (!IsFinishingRound() && !_manager.IsIn(ROUND_OVER, OVERTIME, GAME_OVER)) {
        _roundFinish = _manager.Start(EndRound());
    }
}

// The order matters. The match has to be at rest, with no opponent's turn left to show, before the
// exchange is hidden and the laid tiles are recalled; otherwise they would be pulled from under a
// move in progress. Final scores come after that, when the board holds just played tiles.
Routine Rounds::EndRound() {
    ClearScreen();
    auto isAtRest = [this] {
        return _manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER, SYNC) &&
            !_manager.Board.OpponentTurnPending();
    };
    if (!isAtRest()) co_await Until(isAtRest);
    _manager.Exchange.ForceHide();
    _manager.Turn.RecallTiles(nullptr, TileAnimationType::SNAP);
    _manager.StopTimer();
    _manager.Board.ShowFinalScores();
    _manager.ChangeState(ROUND_OVER);
}

void Rounds::ClearScreen() {
    _manager.Panels.CloseAllVMs();
    _manager.Sync.CloseConnectionPopup();
    Service<IPopupsService>()->DestroyAllPopups(std::vector<Text>{"PrizeBox_Popup"});
}

void Rounds::ShowGameOverMessage() {
    // Several paths may announce the end, but the message and its sound come once. ExtendRound
    // permits them again for the next end.
    if (std::exchange(_isGameOverAnnounced, true)) return;
    _manager.GameService->RefreshUI();
    _manager.Views.Message->ChangeGameOverState(MessageStates::INTRO);
    const bool isTimeUp = _manager.Game->GameOverReason() == GameOverReason::RAN_OUT_OF_TIME;
    if (isTimeUp) Service<IAudioService>()->PlayCachedSound("times_up");
}

void Rounds::GameRoundOver() {
    _manager.Panels.CloseAllVMs();
    GameRoundOverEvent::Raise();
    // Reaching the target score isn't announced with this message.
    if (_manager.Game->GameOverReason() != GameOverReason::TARGET_SCORE_REACHED) ShowGameOverMessage();
    // The next state is chosen now and entered after a delay. TimedRoundOverFinished can enter it
    // sooner.
    _manager.ChangeState(StateAfterRound(), BoardTiming::RoundOver);
}

// A player who plays alone and has run out of turns or time can buy more of them in OVERTIME.
BoardManagerStates Rounds::StateAfterRound() const {
    // Running out of time alone, with overtime available, gives OVERTIME. The same end against an
    // opponent gives GAME_OVER, and so does any other reason.
    auto& game = *_manager.Game;
    auto reason = game.GameOverReason();
    const bool hasRunOut =
        reason == GameOverReason::RAN_OUT_OF_TURNS || reason == GameOverReason::RAN_OUT_OF_TIME;
    const bool isAlone = GameModeExtensions::IsSinglePlayer(game.GameMode()) ||
        GameModeExtensions::IsAdventures(game.GameMode());
    return hasRunOut && isAlone && game.IsOvertimeAvailable() ? OVERTIME : GAME_OVER;
}

void Rounds::TimedRoundOverFinished() {
    if (_manager.IsIn(ROUND_OVER)) _manager.ChangeState(StateAfterRound());
}

void Rounds::GameOvertime() {
    _manager.Views.Message->CancelDelayedStart();  // makes way for the offer
    Service<IRoundExtensionService>()->OfferExtension(
        _manager.Board.Rules().Game, /*bonus=*/0, _manager.Guard([this](const Ref<BoughtExtension>& bought) {
            // Null means that the player bought nothing. The state is checked because the answer
            // may come when OVERTIME is already over.
            if (bought) {
                ExtendRound(*bought->Metadata, *bought->Item);
            } else if (_manager.IsIn(OVERTIME)) {
                _manager.StartInState(DeclineOvertime());
            }
        }));
}

// GAME_OVER closes all popups. If a link has opened one in the meantime, the player gets to close it first.
Routine Rounds::DeclineOvertime() {
    co_await PopupsGone();
    _manager.ChangeState(GAME_OVER);
}

void Rounds::ExtendRound(const RoundExtension& metadata, const PurchaseItemModel& bought) {
    // A purchase that arrives after OVERTIME has been left no longer changes the round.
    if (!_manager.IsIn(OVERTIME)) return;
    // If the board can't apply the extension, the match ends as though the offer had been
    // declined.
    if (!_manager.Board.ExtendRound(metadata, bought)) {
        _manager.ChangeState(GAME_OVER);
        return;
    }
    AllowGameOverMessage();
    _manager.Views.Footer->ForgetMenuRequest();
    _manager.SetUITurnState(true);
    _manager.Views.Header->RoundExtended();
    _manager.Sync.SyncComplete(true);
    _manager.RoundExtended();
}

// A match is worth sharing if the player has scored, and the opponent, too, if there is one.
static bool IsWorthSharing(const Ref<LexaroPlayerData>& self, const Ref<LexaroPlayerData>& opponent) {
    // With 40 points against 0 there is nothing to share; alone, 40 points are enough.
    return self && self->Score > 0 && (!opponent || opponent->Score > 0);
}

Routine Rounds::CloseGame() {
    _manager.Board.StopWaitingForTurn();
    _manager.Board.Boosts.ResetBoosters();
    // The summary says the same as this message, and the board should be visible beside the summary.
    _manager.Views.Message->CancelDelayedStart();
    // Awaited before ClearScreen and the summary, because ShareAction needs the finished picture
    // of the board.
    co_await _manager.PrepareForScreenshot([this] { _manager.Views.Footer->Sharing.TakeScreenshot(); });
    _manager.Views.Header->GameRoundStatus(false);
    _manager.Views.Header->ChangeQuickReactionState(LexaroQuickReactionState::DISABLED);
    // A tutorial step may have disabled this button, and the player needs it to leave the finished
    // board.
    _manager.Views.Header->SetBackButtonDisabled(false);
    if (_manager.Game->IsGameTimed()) Service<IMinigameMusic>()->PlayOutro();
    GameEndEvent::Raise();
    ClearScreen();
    _manager.GameService->RefreshUI();
    _manager.Views.Footer->SetShareDisabled(
        !IsWorthSharing(_manager.GameService->Self(), _manager.GameService->Opponent()));
}

// ShowResults must wait for CloseGame, which takes the picture and clears the screen that the
// summary will use.
Routine Rounds::GameOver() {
    co_await CloseGame();
    co_await _manager.ShowResults();
}

}
