#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/navigation_service.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "framework/shell/api/popups_service.h"
#include "match/aids/footer.h"
#include "match/aids/messages.h"
#include "match/board/manager/board_manager.h"

namespace Lexaro {

void MatchExit::ShowSummary() {
    Service<IGameDataService>()->OnGameResultsShown(_manager.Board.GameId());
    NavigateHome();
}

void MatchExit::LeaveBoard() {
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
