// Builds the summary of the match that has just ended, and leads the player on to a rematch or to the lobby.
#pragma once
#include "base/routine.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/turn_service.h"
#include "match/summary/api/match_summary_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

class MatchSummaryService : public BaseService, public IMatchSummaryService, public Tracked {
public:
    bool ShowMatchSummary() const override;
    MatchSummaryWinStates GetMatchSummaryWinStates() const override;
    Ref<MatchSummaryModel> GetMatchSummary() override;

    void Rematch(Function<void(const Ref<GameDetailDto>&)> onSuccess) override;
    void EducationRematch(const Text& context) override;
    void Cancel() override;
    void OnMatchLeft() override;

private:
    Ref<LexaroGameCreateRequest> MakeRematchRequest() const;
    void OnRematchGameCreated(
        const Ref<GameDetailDto>& game, const Function<void(const Ref<GameDetailDto>&)>& onSuccess);
    void CancelRematch();
    void ReportResultsShown();
    void PublishGameCompleted();
    Routine NavigateToLobby(NavigationViews lobby);
    Routine EnterGame(Ref<GameDetailDto> game);

    Ref<MatchSummaryModel> _summary;
    // The game that _summary is about. The turn service may already hold the next one.
    Ref<GameDetailDto> _game;
    Text _reportedGameId;
    int _pendingRematch = 0;  // number of the rematch request that is being waited for, or 0
    int _rematchCount = 0;  // number of rematch requests so far

    Service<ILexaroTurnService> _turns;
    Service<IGameDataService> _gameData;
    Service<ILoadingScreenService> _loading;
    Service<INavigationService> _navigation;
    Routines _routines;
};

}
