#pragma once
#include "framework/mvvm/base_service.h"
#include "match/summary/api/match_summary_enums.h"
#include "modes/api/tournament_models.h"

namespace Lexaro {

class ITournamentService : public virtual IBaseService {
public:
    // one that is new asks the server
    virtual Ref<TournamentModel> GetOrCreateTournament(const Text& id) = 0;

    // ---- After one of its matches ----

    // the whole tournament, by the player
    virtual void IsWonWith(const Text& id, const Text& gameId, Answer<bool> answer) = 0;
    // False: it leads nowhere.
    virtual bool NavigateAfterFinishingMatch(
        const Text& id, MatchSummaryWinStates outcome, const Text& nextGameId) = 0;
};

}
