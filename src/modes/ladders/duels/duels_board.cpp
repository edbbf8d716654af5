// The board manager for duels. It only differs from the usual one in the summary that it shows.
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/summary/api/match_summary_service.h"
#include "modes/ladders/duels/duels_summary.h"

namespace Lexaro {

namespace {

class DuelBoardManager final : public BoardManager {
    using BoardManager::BoardManager;

    // Reports that the results are shown, waits for the answer, and only then builds the summary.
    Routine ShowResults() override {
        Awaited<void> resultsShown;
        Service<IGameDataService>()->OnGameResultsShown(Board.GameId(), resultsShown.Callback());
        // The answer may have come during the call, and then there is no wait. Otherwise the limit
        // ends the wait, so that a missing answer can't hold back the summary.
        if (!resultsShown.Ready()) {
            co_await Until([resultsShown] { return resultsShown.Ready(); }, BoardTiming::ResultsLimit);
        }
        // Read after the wait, so that the win states can include what the answer brought.
        auto result = Service<IMatchSummaryService>()->GetMatchSummaryWinStates();
        const DuelsMatchSummaryModel summary{GameService->Self(), GameService->Opponent(),
            Board.Rules().Game->ChatRoomId(), result, Exit.ViewBoard(result), Exit.ChatAction(),
            Exit.ShareAction(/*isDuel=*/true)};
        Exit.ShowSummary(Service<IDuelsLeaderboardService>()->ShowMatchSummary(summary, *Views.Panels));
    }
};

}

void RegisterDuelsBoard() {
    BoardManagerFactory::Register<DuelBoardManager>(GameMode::DUEL);
}

}
