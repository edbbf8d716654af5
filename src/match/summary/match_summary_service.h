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
    void OnLeft() override;

private:
    Ref<LexaroGameCreateRequest> RematchRequest() const;
    void OnRematchGameCreated(
        const Ref<GameDetailDto>& game, const Function<void(const Ref<GameDetailDto>&)>& onSuccess);
    void CancelRematch();
    void ReportResultsShown();
    void PublishGameCompleted() const;
    Routine GoTo(NavigationViews lobby);
    Routine Enter(Ref<GameDetailDto> game);

    Ref<MatchSummaryModel> _summary;
    Ref<GameDetailDto> _game;  // that it is about: the turn service may have the next one already
    Text _reportedGameId;
    int _rematch = 0;  // the number of the request whose answer is awaited; 0: none
    int _requests = 0;

    Service<ILexaroTurnService> _turns;
    Service<IGameDataService> _gameData;
    Service<ILoadingScreenService> _loading;
    Service<INavigationService> _navigation;
    Routines _routines;
};

}
