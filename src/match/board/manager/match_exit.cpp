#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/navigation_service.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "framework/shell/api/popups_service.h"
#include "match/aids/footer.h"
#include "match/aids/header_vm.h"
#include "match/aids/messages.h"
#include "match/board/manager/board_manager.h"
#include "match/board/view/board_vm.h"
#include "match/core/player_data.h"
#include "match/summary/api/match_summary_service.h"
#include "match/summary/match_summary_vm.h"
#include "platform/games/api/game_events.h"
#include "rules/words/bots/bot_move_helper.h"

namespace Lexaro {

// ---- The summary ----

// Not for one who has left a game that others play on.
bool MatchExit::HasSummaryToShow() const {
    if (!_manager.GameService->IsMultiplayer()) return Service<IMatchSummaryService>()->ShowMatchSummary();
    auto staying = std::ranges::count_if(_manager.GameService->Players(), [](auto& player) { return !player->HasLeft(); });
    return !_manager.GameService->Self()->HasLeft() || staying < 2;
}

void MatchExit::ShowSummary() {
    if (!HasSummaryToShow()) {
        Service<IGameDataService>()->OnGameResultsShown(_manager.Board.GameId());
        return NavigateHome();
    }
    Service<IMatchSummaryService> summaries;
    _summary = summaries->GetMatchSummary();
    _manager.SetToastsPaused(true);
    _summaryVM.Use(*_manager.Views.Panels, [this, summaries](MatchSummaryVM& screen) {
        screen.RegisterCallbacks({
            .OnCloseScreen = _manager.Guard([this] { _manager.TryLeaveBoard(); }),
            .OnRematch = _manager.Guard([this] { Rematch(); }),
            .OnEducationRematch = [summaries](const Text& context) { summaries->EducationRematch(context); },
            .OnChat = nullptr,
            .OnViewBoardStateChanged = _manager.Guard([this](ViewBoardStatus status) { ViewBoard(status); }),
        });
        screen.Bind(_summary);
        EventCardClearEvent::Raise();
    }, [summaries] { summaries->Cancel(); });
}

void MatchExit::ViewBoard(ViewBoardStatus status) {
    auto& board = _manager.Board;
    _manager.Panels.CloseAllVMs();
    _manager.Views.Header->SetWinningPlayer(status, _summary->WinState);
    _manager.Views.Footer->SetWinningPlayer(_summary->CanRematch);
    _manager.Views.Board->ZoomOut();
    _manager.Views.Board->SetLocked(status == ViewBoardStatus::DISABLED);
    auto opponent = _manager.GameService->Opponent();
    if (status == ViewBoardStatus::DISABLED || !opponent) return;
    auto rack = BotMoveHelper::CreateRack(_manager.Game->GameLocale, board.Rules().RackOf(opponent->UserId));
    board.Rules().Dictionary->SetupTiles(rack);
    board.OpponentRack.Reveal(rack);
    board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::VIEW_BOARD);
}

void MatchExit::OnViewBoardFooter() {
    if (_summaryVM) _summaryVM->OnToggleViewBoardState();
}

void MatchExit::OnRematchButton() {
    if (_summary && _summary->CanRematch) Rematch();
    else if (_summary) LeaveBoard();
}

void MatchExit::Rematch() {
    Service<IMatchSummaryService>()->Rematch(_manager.Guard([this](const Ref<GameDetailDto>&) {
        LexaroBoardStateEvent::Raise(BoardManagerStates::REMATCH, &_manager);
    }));
}

// ---- Leaving ----

void MatchExit::LeaveBoard() {
    if (_summary) return Service<IMatchSummaryService>()->Cancel();
    Service<IHomeLobbyService> lobby;
    if (_manager.Views.Footer->GameTrayIsVisible() && lobby->IsEnabled()) lobby->AnalyticsModule().TrackEottClosed();
    if (LexaroRulesTypeExtensions::ShouldShowForfeit(_manager.Game->LexaroRulesType) && !_manager.Board.IsGameOver()) return AskForfeit();
    _manager.Views.Message->CancelDelayedStart();
    Leave(_manager.Game->GameMode() == GameMode::GAUNTLET ? NavigationViews::POPUP_LOBBY_GAUNTLET : NavigationViews::LOBBY_HOME);
}

// The clock does not wait for somebody who leaves.
void MatchExit::AskForfeit() {
    auto config = Make<GenericPromptPopup::Config>();
    config->TitleKey = "MENU_RESIGN_QUESTION";
    config->DescriptionKey = "MENU_RESIGN_LOSS";
    config->Buttons = {{"MENU_RESIGN", "Resign", _manager.Guard([this] { _manager.Turn.ForfeitPress(); }), GameButtonColor::Orange}};
    config->OnCancel = [] {};
    Service<IPopupsService>()->OpenPopup(config);
}

void MatchExit::Leave(NavigationViews view) {
    if (!_leaving.Running()) _leaving = _manager.Start(Navigate(view));
}

// The navigation takes one request at a time.
Routine MatchExit::Navigate(NavigationViews view) {
    Service<INavigationService> navigation;
    if (navigation->IsBusy()) co_await Until([&] { return !navigation->IsBusy(); });
    navigation->Navigate(view);
}

}
