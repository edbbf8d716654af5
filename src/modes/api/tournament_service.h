// The interface to the tournaments of game rooms.
#pragma once
#include "framework/mvvm/base_service.h"
#include "match/summary/api/match_summary_enums.h"
#include "modes/api/tournament_models.h"

namespace Lexaro {

class ITournamentService : public virtual IBaseService {
public:
    // If the tournament is new to the client, the model is empty until the server has answered.
    virtual Ref<TournamentModel> GetOrCreateTournament(const Text& id) = 0;

    // ---- After one of its matches ----

    // Answers whether the player has won the whole tournament.
    virtual void CheckTournamentWon(const Text& id, const Text& gameId, Answer<bool> answer) = 0;
    // Takes the player to the next place. Returns false if there is none.
    virtual bool NavigateAfterFinishingMatch(
        const Text& id, MatchSummaryWinStates outcome, const Text& nextGameId) = 0;
};

}
