/*
 * Shows what follows a finished match and takes the player off the board. ShowSummary either moves
 * on to a tournament or home, or keeps the standard summary in _summary and binds it to a view; a
 * mode with its own screen passes it in as _modeSummary. The footer buttons and LeaveBoard look at
 * these two members to decide what a press means. SwitchView changes between summary and board for
 * both kinds. Without a summary, LeaveBoard may ask first and then goes through LeaveTo, which
 * runs one navigation at a time.
 */
#include "app/lobby/api/home_lobby_service.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/messages.h"
#include "match/board/manager/board_manager.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/view/board_vm.h"
#include "match/core/api/game_modes.h"
#include "match/core/player_data.h"
#include "match/summary/api/match_summary_service.h"
#include "match/summary/match_summary_vm.h"
#include "modes/api/tournament_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "rules/board/mode_rules.h"
#include "rules/words/bots/bot_move_helper.h"
#include "social/api/chat_room_service.h"
#include "social/api/share_service.h"

namespace Lexaro {

// ---- The summary ----

// A player who has left a match of several players gets no summary while at least two others play on.
bool MatchExit::HasSummaryToShow() const {
    if (!_manager.GameService->IsMultiplayer()) return Service<IMatchSummaryService>()->ShowMatchSummary();
    // The count matters only once the player has left, so it is then a count of the others. With
    // four players of whom the player and one other have left, 2 stay and there is no summary;
    // when one more leaves, 1 stays and the summary is due.
    const auto stayingPlayerCount = std::ranges::count_if(
        _manager.GameService->Players(), [](auto& player) { return !player->HasLeft(); });
    return !_manager.GameService->Self()->HasLeft() || stayingPlayerCount < 2;
}

void MatchExit::ShowSummary() {
    if (!HasSummaryToShow()) {
        // The results count as shown even though no summary appears.
        Service<IGameDataService>()->OnGameResultsShown(_manager.Board.GameId());
        const Text& tournament = _manager.Game->TournamentId;
        // The tournament service is asked only if the match belongs to a tournament. If it doesn't
        // navigate, the player goes home, so this path always leads off the board.
        const bool isLedToTournament = !tournament.Null() &&
            Service<ITournamentService>()->NavigateAfterFinishingMatch(
                tournament, MatchSummaryWinStates::LOSE, nullptr);
        if (!isLedToTournament) NavigateHome();
        return;
    }
    Service<IMatchSummaryService> summaries;
    // Stored before the view is loaded, so that LeaveBoard and OnRematchButton already act on the
    // summary while loading is in progress.
    _summary = summaries->GetMatchSummary();
    _manager.SetToastsPaused(true);
    Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
    // The callbacks are registered before Bind, so the view can already use them when the data
    // arrives. Those that touch this object go through Guard; the rematch for education holds just
    // the service and doesn't need it. If the view can't be loaded, the summary is cancelled, as
    // it is when the player leaves.
    _summaryVM.WhenLoaded(
        *_manager.Views.Panels,
        [this, summaries](MatchSummaryVM& screen) {
            screen.RegisterCallbacks({
                .OnCloseScreen = _manager.Guard([this] { _manager.TryLeaveBoard(); }),
                .OnRematch = _manager.Guard([this] { StartRematch(); }),
                .OnEducationRematch = [summaries](
                                          const Text& context) { summaries->EducationRematch(context); },
                .OnChat = ChatAction(),
                .OnShare = ShareAction(/*isDuel=*/false),
                .OnViewBoardStateChanged = _manager.Guard([this](ViewBoardStatus status) {
                    // A cancelled match has no winner to show in the header, whatever WinState
                    // says.
                    SwitchView(status,
                        _summary->IsCancelled ? MatchSummaryWinStates::UNKNOWN : _summary->WinState,
                        _summary->CanRematch);
                }),
            });
            screen.Bind(_summary);
            EventCardClearEvent::Raise();
        },
        [summaries] { summaries->Cancel(); });
}

void MatchExit::ShowSummary(Ref<IModeSummary> modeSummary) {
    // Null means that the mode has no summary of its own, and the standard one takes its place.
    _modeSummary = std::move(modeSummary);
    if (_modeSummary) {
        EventCardClearEvent::Raise();
    } else {
        ShowSummary();
    }
}

// ---- Waiting for the server ----

Routine MatchExit::WaitBehindLoadingScreen(Awaited<void> answer) {
    // No loading screen appears if the answer is already there, or if the server can't be reached
    // and waiting would be pointless.
    if (answer.Ready() || !NetworkHealthHelper::IsServerReachable()) co_return;
    Service<ILoadingScreenService> loading;
    loading->StartLoading(&_manager, [] {});
    // The wait also ends when the loading screen stops for another reason. Callers must therefore
    // not assume that the answer has arrived.
    co_await Until([&] { return answer.Ready() || !loading->IsLoading(&_manager); });
    loading->StopLoading(&_manager);
}

Routine MatchExit::AwaitResults() {
    Service<IGameDataService> games;
    Awaited<void> resultsShown;
    // Actions that are still pending are posted before the results are reported as shown.
    games->TryPostPendingGameActions(_manager.Board.GameId());
    games->OnGameResultsShown(_manager.Board.GameId(), resultsShown.Callback());
    co_await WaitBehindLoadingScreen(resultsShown);
}

// ---- What summaries offer ----

Action<> MatchExit::ChatAction() {
    if (!Service<IChatRoomLexaroService>()->IsAvailable()) return nullptr;
    return _manager.Guard([this] { _manager.Panels.ChatPress(); });
}

// Shares the picture of the final board that was taken before the summary covered it.
Action<> MatchExit::ShareAction(bool isDuel) {
    // The picture is looked up when the summary is set up, not when the player presses the button.
    // CloseGame must have taken it by then, or sharing isn't offered.
    const auto board = _manager.Views.Footer->Sharing.BoardPicture;
    if (!board || !Service<IShareService>()->IsAvailable()) return nullptr;
    return [board, isDuel] { Service<IShareService>()->ShareSummary(board, isDuel); };
}

void MatchExit::Unload() {
    if (_summary) Service<IMatchSummaryService>()->OnMatchLeft();
    _summaryVM.Destroy();
    _modeSummary = nullptr;
    _isViewingBoard = false;
}

Action<ViewBoardStatus> MatchExit::ViewBoard(MatchSummaryWinStates result) {
    return _manager.Guard(
        [this, result](ViewBoardStatus status) { SwitchView(status, result, /*canRematch=*/false); });
}

// Runs in both directions: ENABLED uncovers the board, DISABLED returns to the summary and locks
// the board again. The part after the early return reveals the opponent's remaining tiles and is
// skipped for a match without an opponent.
void MatchExit::SwitchView(ViewBoardStatus status, MatchSummaryWinStates result, bool canRematch) {
    auto& board = _manager.Board;
    _isViewingBoard = status == ViewBoardStatus::ENABLED;
    _manager.Panels.CloseAllVMs();
    _manager.Views.Header->SetWinningPlayer(status, result, board.Rules().Game->WinningPlayerId);
    _manager.GameService->RefreshUI();  // the history now lists the remaining tiles, too
    _manager.Views.Footer->SetWinningPlayer(canRematch);
    _manager.Views.Board->ZoomOut();
    _manager.Views.Board->SetLocked(status == ViewBoardStatus::DISABLED);
    auto opponent = _manager.GameService->Opponent();
    if (status == ViewBoardStatus::DISABLED || !opponent) return;
    // The tile style may still be that of another opponent, who played last.
    if (_manager.GameService->IsMultiplayer()) {
        Service<LexaroManifestService>()->DownloadOpponentTile(opponent->UserId);
    }
    // The rack comes from the rules and not from the view, which hasn't shown these tiles. The
    // dictionary has to set them up before they are revealed.
    auto rack = BotMoveHelper::CreateRack(_manager.Game->GameLocale, board.Rules().RackOf(opponent->UserId));
    board.Rules().Dictionary->SetupTiles(rack);
    board.OpponentRack.Reveal(rack);
    board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::VIEW_BOARD);
}

// The summary holds the state and is asked to toggle it. The board follows through the callback
// that the summary was given, which calls SwitchView, so both stay in step.
void MatchExit::OnViewBoardFooter() {
    if (_summaryVM) {
        _summaryVM->OnToggleViewBoardState();
    } else if (_modeSummary) {
        _modeSummary->OnToggleViewBoardState();
    }
}

// The same button offers a rematch, or leaves if none is possible. A mode's own summary decides
// for itself what closing means.
void MatchExit::OnRematchButton() {
    if (_summary && _summary->CanRematch) {
        StartRematch();
    } else if (_summary) {
        LeaveBoard();
    } else if (_modeSummary) {
        _modeSummary->CloseFromViewBoard();
    }
}

void MatchExit::StartRematch() {
    // Doesn't navigate. When the service answers, this manager is moved to REMATCH, and the match
    // in the answer isn't used here.
    Service<IMatchSummaryService>()->Rematch(_manager.Guard([this](const Ref<GameDetailDto>&) {
        LexaroBoardStateEvent::Raise(BoardManagerStates::REMATCH, &_manager);
    }));
}

// ---- Leaving ----

void MatchExit::LeaveBoard() {
    // With a summary open the match is over, so there is nothing to confirm and the summary's
    // owner does the closing.
    if (_summary) return Service<IMatchSummaryService>()->Cancel();
    if (_modeSummary) return _modeSummary->CloseFromViewBoard();
    Service<IHomeLobbyService> lobby;
    if (_manager.Views.Footer->GameTrayIsVisible() && lobby->IsEnabled()) {
        lobby->AnalyticsModule().TrackEottClosed();
    }
    const auto mode = _manager.Game->GameMode();
    const auto rules = _manager.Game->LexaroRulesType;
    const bool isRunning = !_manager.Board.IsGameOver();
    // In a match against the clock, leaving the board means giving up.
    if (isRunning && LexaroRulesTypeExtensions::ShouldShowForfeit(rules)) {
        const char* priceKey =
            GameModeExtensions::IsSinglePlayer(mode) ? "MENU_RESIGN_ROUND" : "MENU_RESIGN_LOSS";
        // Agreeing leads to ForfeitPress, not to navigation, so the match is properly given up
        // first.
        return ShowLeaveQuestion("MENU_RESIGN_QUESTION", priceKey,
            {"MENU_RESIGN"_text, _manager.Guard([this] { _manager.Turn.ForfeitPress(); })});
    }
    auto leave = _manager.Guard([this, mode] {
        // A message that is still waiting to start must not appear once the player is on the way
        // out.
        _manager.Views.Message->CancelDelayedStart();
        LeaveTo(GameModeExtensions::LeadsBackTo(mode));
    });
    // The question needs all three: a running match, a request that came through LeaveByKey, and a
    // turn-based game. A finished board, for example, is left at once.
    if (!isRunning || !_confirmsLeaving || !LexaroRulesTypeExtensions::IsGameTypeTurnBased(rules)) {
        return leave();
    }
    const char* noteKey = ModeRules::HasPlayerClocks(mode) ? "QUIT_APP_TIME" : "MENU_LEAVE_NOTE";
    // The gauntlet's note takes precedence over the one about clocks.
    if (_manager.Game->GauntletDataParcel) noteKey = "MENU_LEAVE_GAUNTLET";
    ShowLeaveQuestion("MENU_LEAVE_QUESTION", noteKey, {"LIVEPVP_LEAVE"_text, leave});
}

// From a finished board, the key leads back to the summary. _confirmsLeaving is set only during this call: if
// another part of the game objects to leaving, it calls TryLeaveBoard again later, and the player isn't asked
// a second time.
void MatchExit::LeaveByKey() {
    if (_isViewingBoard) return OnViewBoardFooter();
    // Otherwise other parts might ask the player about leaving, although the board can't be left now.
    if (!_manager.CanLeaveBoard()) return;
    _confirmsLeaving = true;
    _manager.TryLeaveBoard();
    _confirmsLeaving = false;
}

void MatchExit::ShowLeaveQuestion(const char* title, const char* description, GameButtonConfig leaveButton) {
    auto config = Make<GenericPromptPopup::Config>();
    config->TitleKey = title;
    config->DescriptionKey = description;
    // Keeping on playing needs no action, and neither does cancelling: closing the popup is
    // enough.
    config->Buttons = {{"MENU_KEEP_PLAYING"_text, nullptr, GameButtonColor::Green}, std::move(leaveButton)};
    config->OnCancel = [] {};
    Service<IPopupsService>()->OpenPopup(config);
}

void MatchExit::LeaveTo(NavigationViews view, const Text& id) {
    // While a navigation is waiting, further requests are dropped and the first destination
    // stands.
    if (!_leaving.IsRunning()) _leaving = _manager.Start(Navigate(view, id));
}

// The id is taken by value because the routine suspends first; a reference from LeaveTo's caller
// might be gone by the time it is used.
Routine MatchExit::Navigate(NavigationViews view, Text id) {
    co_await NavigationIdle();
    Service<INavigationService>()->Navigate(view, id);
}

}
