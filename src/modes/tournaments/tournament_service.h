// Keeps a controller for each tournament that the client knows, and leads the player on after a match.
#pragma once
#include "base/ordered_map.h"
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "modes/api/tournament_service.h"
#include "modes/tournaments/tournament_controller.h"

namespace Lexaro {

struct TournamentsOfPlayer {
    OrderedMap<Text, Ref<TournamentController>> _tournaments;
    Routines _routines;
};

class TournamentService final : public BaseService, OfPlayer<TournamentsOfPlayer>, public ITournamentService {
public:
    // A new controller asks the server for its data.
    Ref<TournamentController> GetOrCreateController(const Text& id);
    Ref<TournamentController> GetOrCreateController(const LexaroTournamentDto& record);
    Ref<TournamentModel> GetOrCreateTournament(const Text& id) override {
        return GetOrCreateController(id)->Model;
    }

    void CheckTournamentWon(const Text& id, const Text& gameId, Answer<bool> answer) override;
    bool NavigateAfterFinishingMatch(
        const Text& id, MatchSummaryWinStates outcome, const Text& nextGameId) override;

private:
    void Init() override;
    Routine NavigateTo(Ref<NavigationModel> place);
};

}
