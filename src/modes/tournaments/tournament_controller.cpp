/*
 * Keeps the model of one tournament in step with the server and with the list of the player's
 * games, and carries out what the player does with it. Whole records arrive through Sync or Join
 * and pass through Update. Between them, events on the tournament's channel change the matches,
 * and ask for a whole record when the status must have changed. The player's current game isn't
 * taken from these records but looked up among the games on the device, which sets GameId. Views
 * listen to the model and don't wait for single requests.
 */
#include "modes/tournaments/tournament_controller.h"

#include "app/games/api/start_match.h"
#include "app/games/game_records.h"
#include "app/popups/api/error_popups.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "modes/api/records/room_tournament_routes.h"
#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/domain_events.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/pusher_service.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game.h"
#include "social/rooms/room_requests.h"

namespace Lexaro {

namespace TournamentErrors = LexaroErrors::LexaroTournaments;

// The model has no id until the first record arrives. The lobby shows this state as loading, and
// match events are ignored during it.
TournamentController::TournamentController(const Text& id) : Id(id), Model(Make<TournamentModel>()) {
    Model->UserId = OwnUserId();
}

// ---- Updates from the server ----

void TournamentController::Update(const LexaroTournamentDto& record) {
    Model->Update(record);
    UpdateCurrentMatch();
}

void TournamentController::Sync(Answer<bool> onDone) {
    // The length of this list also tells whether a request is running, so a call without a
    // callback adds an entry, too. Three calls in a row lead to one request, whose answer goes to
    // all three.
    _syncCallbacks.push_back(std::move(onDone));
    if (_syncCallbacks.size() > 1) return;
    RequestRoomData(this, Api::GetTournament(Id), [this](auto answer, auto error) {
        const bool isKnown = answer && answer->TournamentUser && answer->TournamentUser->Tournament;
        if (isKnown) {
            // The model is updated before the callbacks below run, so they find the new state in
            // it.
            OnSynced(*answer->TournamentUser);
        } else if (TournamentErrors::TournamentNotFound.Is(error)) {
            // Only this error marks the tournament as gone. After others, such as a lost
            // connection, the model keeps what it had.
            Model->NotAvailable = true;
            Model->RaiseChange();
        }
        // The list is emptied before the callbacks run. If one of them calls Sync again, this
        // starts a new request and doesn't change the list during the loop.
        for (auto& waiting : std::exchange(_syncCallbacks, {})) waiting(isKnown);
    });
}

void TournamentController::OnSynced(const LexaroTournamentUserDto& answer) {
    Update(*answer.Tournament);
    Service<IGameDataService> games;
    // The player may have a match that this device hasn't loaded. Until it is in the list of
    // games, UpdateCurrentMatch can't find it.
    if (!answer.CurrentGameId.Empty() && !games->GetGameById(answer.CurrentGameId)) {
        games->GetGameFromServer(answer.CurrentGameId);
    }
}

// The subscription to a tournament's events. It ends with this object.
struct TournamentChannel : Object, Referable {
    explicit TournamentChannel(const Text& id) : Name("private-tournament-" + id) {
        Service<IPusherService>()->Subscribe(Name, nullptr);
    }
    ~TournamentChannel() override {
        // The channel may be released after the service is gone, and must not create a new one
        // then.
        if (auto pusher = CommonServiceFactory::GetServiceIfExists<IPusherService>()) {
            pusher->Unsubscribe(Name);
        }
    }
    const Text Name;
    Connection MatchChanges, MissedNews;
};

Ref<Object> TournamentController::SubscribeToMatches() {
    // Callers share one channel. The controller holds it weakly, so the subscription ends when the
    // last caller lets go of it.
    if (_matchChannel) return RefTo(_matchChannel.Get());
    auto channel = Make<TournamentChannel>(Id);
    channel->MatchChanges =
        DomainEvents::RegisterDomainEventHandler<LexaroTournamentMatchDomainEvent>([this](auto& event) {
            // The handler gets the events of other tournaments as well. Before the first record
            // the model has no matches that an event could change.
            if (event.TournamentId == Id && event.Delta && !Model->Id.Empty()) {
                OnMatchesChanged(event.Delta->Matches);
            }
        });
    // Matches that changed while events were missed won't be reported again, so the whole record
    // is requested.
    channel->MissedNews =
        DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>([this](auto&) { Sync(); });
    _matchChannel = channel;
    return channel;
}

// The events contain only matches. If these show that the tournament has begun or is over, its new status
// must be requested.
void TournamentController::OnMatchesChanged(const std::vector<Ref<LexaroTournamentMatchDto>>& matches) {
    Model->Update(matches);
    using enum LexaroTournamentStatus;
    // The first MaxPlayers / 2 matches are the first round: matches 0 to 3 with 8 players. When
    // none of their seats is empty, the tournament must have begun.
    const bool isFull =
        std::ranges::all_of(Model->Matches() | std::views::take(Model->MaxPlayers / 2), [](auto& match) {
            return std::ranges::none_of(match->Positions, [](auto& seat) { return seat->IsEmpty(); });
        });
    const bool isOver = Model->Matches().back()->IsFinished();
    // The status is compared, too. Otherwise each later event of a full tournament would send
    // another request.
    if ((isFull && Model->Status == OPEN) || (isOver && Model->Status == ACTIVE)) Sync();
}

// ---- Matches ----

void TournamentController::UpdateCurrentMatch() {
    auto& games = Service<IGameDataService>()->Games();
    auto match = std::ranges::find_if(
        games, [&](auto& game) { return !game->IsGameOver() && MetadataOf(*game, "TournamentId") == Id; });
    const Text id = match == games.end() ? Text("") : (*match)->GameId;
    // The new id must be in the model before IsPlayersTurn is called, which reads it from there.
    const bool isAnotherMatch = std::exchange(Model->GameId, id) != id;
    const bool isOnTurn = IsPlayersTurn();
    const bool wasOnTurn = std::exchange(_wasOnTurn, isOnTurn);
    // Listeners are told just when the game or the turn has changed, since this method also runs
    // for changes to games that have nothing to do with the tournament.
    if (wasOnTurn != isOnTurn || isAnotherMatch) Model->RaiseChange();
}

bool TournamentController::IsPlayersTurn() const {
    auto game = Service<IGameDataService>()->GetGameById(Model->GameId);
    return game && !game->IsGameOver() && game->CurrentPlayerId == Model->UserId;
}

void TournamentController::PlayMatch() {
    if (Model->GameId.Empty()) return;
    const StartMatchData data{.StartContext = StartContext::GameRoom, .GameMode = GameMode::BLITZ};
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Model->GameId, Make<StartMatchData>(data)));
}

// ---- The player's actions ----

void TournamentController::Open() const {
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_TOURNAMENT_LOBBY, Id);
}

static void ShowTournamentFullPopup() {
    auto config = Make<ErrorPopupContent::Config>();
    config->localizedTitle = "GAMEROOMS_TOURNAMENTFULLPOPUP_TITLE"_text;
    config->localizedMessage = "GAMEROOMS_TOURNAMENTFULLPOPUP_DESC"_text;
    Service<IPopupsService>()->OpenPopup(config);
}

void TournamentController::Join() {
    if (!Model->CanJoin()) return;
    auto request = Make<JoinTournamentRequest>();
    request->TournamentId = Id;
    RequestBehindLoadingScreen(this, Api::JoinTournament(request), [this](const auto& answer) {
        if (answer->IsSuccess && answer->Data && answer->Data->Tournament) {
            // The answer already contains the tournament with the new player, so no further
            // request is needed.
            return Update(*answer->Data->Tournament);
        }
        if (!TournamentErrors::TournamentFull.Is(answer->Error)) return OpenRoomErrorPopup(answer->Error);
        RoomScreen{.Id = "tournament_full_popup",
            .Name = "tournament_full_popup",
            .Subcategory = "impediment",
            .PreviousName = "tournament_lobby",
            .PreviousCategory = nullptr}
            .Track("game_room_join_tournament", 1);
        ShowTournamentFullPopup();
        // The model still showed a free place when the player tried to join, so its state is out
        // of date.
        Sync();
    });
}

}
