/*
 * Hands out one shared controller per tournament id, so that the lobby popup, the updates after
 * game events and the way on from a match all work on the same model. The popup manager builds the
 * lobby's config from the id in the navigation and gets the controller from this service. After a
 * match, a win leads to the lobby, and any other outcome leads to the tournament's entry point.
 */
#include "modes/tournaments/tournament_service.h"

#include "app/lobby/api/global_popup_manager.h"
#include "framework/shell/api/navigation_service.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/tournaments/register.h"
#include "modes/tournaments/tournament_lobby.h"
#include "platform/games/api/game_events.h"

namespace Lexaro {

void TournamentService::Init() {
    auto updateMatches = [this](auto&) {
        // The event's content is ignored: each known tournament checks its own match again.
        for (auto& [id, tournament] : _tournaments) tournament->UpdateCurrentMatch();
    };
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(updateMatches);
    _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>(updateMatches);
}

Ref<TournamentController> TournamentService::GetOrCreateController(const Text& id) {
    if (!_tournaments.Contains(id)) {
        // Only the first request for an id asks the server. Later ones get the stored controller
        // as it is.
        _tournaments.Add(id, Make<TournamentController>(id));
        _tournaments.Get(id)->Sync();
    }
    return _tournaments.Get(id);
}

Ref<TournamentController> TournamentService::GetOrCreateController(const LexaroTournamentDto& record) {
    // The record brings the data along, so this path needs no Sync. A controller that is already
    // known is updated too.
    if (!_tournaments.Contains(record.Id)) _tournaments.Add(record.Id, Make<TournamentController>(record.Id));
    auto tournament = _tournaments.Get(record.Id);
    tournament->Update(record);
    return tournament;
}

// ---- After a match ----

void TournamentService::CheckTournamentWon(const Text& id, const Text& /*gameId*/, Answer<bool> answer) {
    auto tournament = GetOrCreateController(id);
    // The model is read only when Sync calls back, whatever its bool says.
    tournament->Sync([model = tournament->Model, answer = std::move(answer)](
                         bool) { answer(model->IsTournamentWinner()); });
}

bool TournamentService::NavigateAfterFinishingMatch(
    const Text& id, MatchSummaryWinStates outcome, const Text& /*nextGameId*/) {
    auto tournament = GetOrCreateController(id);
    if (outcome != MatchSummaryWinStates::WIN) {
        // The entry point can be null. Then NavigateTo only goes back.
        _routines.Start(NavigateTo(tournament->EntryPoint));
        return true;
    }
    // The match summary has already asked the server for the new state.
    tournament->Model->ShowProgress();
    _routines.Start(NavigateTo(Make<NavigationModel>(NavigationViews::POPUP_TOURNAMENT_LOBBY, id)));
    return true;
}

// Goes back to the lobby first, because popups don't open over a board.
Routine TournamentService::NavigateTo(Ref<NavigationModel> place) {
    Service<INavigationService> navigation;
    co_await NavigationIdle();
    navigation->BackNavigate();
    if (!place) co_return;
    // Going back must have ended before the next navigation starts.
    co_await NavigationIdle();
    navigation->Navigate(place);
}

static void RegisterTournamentService() {
    auto service = Make<TournamentService>();
    // Both registrations must share one object, so that lookups by class and by interface find the
    // same controllers.
    CommonServiceFactory::Register<TournamentService>(service);
    CommonServiceFactory::Register<ITournamentService>(service);
    Service<GlobalPopupManager>()->AddPopup(
        NavigationViews::POPUP_TOURNAMENT_LOBBY, [](const NavigationModel& nav) -> Ref<PopupConfig> {
            if (nav.Id.Empty()) {
                Log::Error("Trying to navigate to a tournament without an id");
                return nullptr;
            }
            return Make<TournamentLobbyPopup::Config>(
                Service<TournamentService>()->GetOrCreateController(nav.Id));
        });
}

const Feature TournamentsFeature{
    .parts =
        [] {
            RegisterTournamentLobby();
            RegisterTournamentCards();
            RegisterTournamentForm();
        },
    .services = RegisterTournamentService,
    .start = {{StartStage::LATE, Initialize<ITournamentService>}},
    .links = {{TopLevelRoute::GAMEROOMS_TOURNAMENT, NavigationViews::POPUP_TOURNAMENT_LOBBY, "", Link::READ}},
};

}
