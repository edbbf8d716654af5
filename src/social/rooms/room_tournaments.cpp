/*
 * Keeps a room's tournaments in step with the server and turns them into the lists and flags of a
 * view. Records pushed for one tournament go straight to Update, while Sync asks for the room's
 * full list and passes it through UpdateAll, which drops what is missing and then calls Update
 * too. Both paths end in RaiseChange, which makes the view model rebuild its lists. New
 * tournaments are requested here as well, and a successful request is followed by a Sync instead
 * of a local insertion.
 */
#include "social/rooms/room_tournaments.h"

#include "engine/parts.h"
#include "framework/assets/time_format.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "modes/api/records/room_tournament_routes.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/tournaments/tournament_form.h"
#include "modes/tournaments/tournament_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/pusher_service.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/settings.h"
#include "social/rooms/room_requests.h"

namespace Lexaro {

using enum LexaroTournamentStatus;

// ---- Updates from the server ----

void RoomTournaments::StartUpdates() {
    // Handlers and subscriptions are added to those already there, so StopUpdates has to run
    // before a second start.
    _isOpen = true;
    _screenConnections +=
        DomainEvents::RegisterDomainEventHandler<GameRoomTournamentDomainEvent>([this](auto& event) {
            // Events for other rooms reach this handler too, and an event can come without a
            // tournament.
            if (event.GameRoomId != Room->Id || !event.Tournament) return;
            Update(*event.Tournament);
            RaiseChange();
        });
    _screenConnections +=
        DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>([this](auto&) { Sync(); });
    // Tournaments stay listed after StopUpdates, but their subscriptions don't. Update subscribes
    // only to the ones it adds, so those known from an earlier opening are subscribed to here.
    for (auto& tournament : _tournaments) _matchSubscriptions.push_back(tournament->SubscribeToMatches());
    Sync();
}

void RoomTournaments::StopUpdates() {
    // The list itself is kept for the next opening. An answer to Sync may still arrive after this
    // and is applied, but with `_isOpen` false Update doesn't subscribe to anything.
    _isOpen = false;
    _screenConnections.Clear();
    _matchSubscriptions.clear();
}

void RoomTournaments::Sync() {
    // A change is raised now to show the loading state, and again with the answer. If the request
    // fails, the old list stays and only the loading state ends.
    _isLoading = true;
    RaiseChange();
    RequestRoomData(this, Api::ListRoomTournaments(Room->Id), [this](auto answer, auto) {
        _isLoading = false;
        if (answer) UpdateAll(answer->Tournaments);
        RaiseChange();
    });
}

// Whether the tournament should disappear from the room. Finished tournaments are shown for a while.
static bool HasEnded(const LexaroTournamentDto& record) {
    // A cancelled tournament goes at once, and one with any status other than these two stays.
    if (record.Status != FINISHED) return record.Status == CANCELLED;
    const int minutes = Settings::GameRoomTournamentEndTimeFilterMin();
    // With a setting of 30 minutes, a tournament that ended at 12:00 still counts as shown at
    // 12:30 and as ended right after that. A finished one without an end time counts as ended
    // immediately.
    return !record.EndedAt || record.EndedAt->AddMinutes(minutes) < Clock::Instance()->ServerTime();
}

// `records` lists all tournaments of the room.
void RoomTournaments::UpdateAll(const std::vector<Ref<LexaroTournamentDto>>& records) {
    // Removal comes from absence in `records`, so passing a partial list would delete the other
    // tournaments. An empty list removes all of them. Those that remain keep their order, and new
    // ones are appended.
    std::erase_if(_tournaments, [&](auto& known) {
        return std::ranges::none_of(records, [&](auto& record) { return record->Id == known->Id; });
    });
    for (auto& record : records) Update(*record);
}

void RoomTournaments::Update(const LexaroTournamentDto& record) {
    // The search below compares references, so it relies on the service returning the same
    // controller for the same tournament; a different one would be listed twice. Update copies no
    // fields of the record itself, it only hands the record to the service.
    auto tournament = Service<TournamentService>()->GetOrCreateController(record);
    const auto position = std::ranges::find(_tournaments, tournament);
    if (HasEnded(record)) {
        if (position != _tournaments.end()) _tournaments.erase(position);
    } else if (position == _tournaments.end()) {
        tournament->EntryPoint = Make<NavigationModel>(NavigationViews::POPUP_GAME_ROOM_LOBBY, Room->Id);
        // While the screen is closed, subscribing is left to StartUpdates.
        if (_isOpen) _matchSubscriptions.push_back(tournament->SubscribeToMatches());
        _tournaments.push_back(tournament);
    }
}

bool RoomTournaments::HasTournament(const Text& id) const {
    return std::ranges::any_of(_tournaments, [&](auto& tournament) { return tournament->Id == id; });
}

// ---- New tournaments ----

int RoomTournaments::MaxSpecialTournaments() {
    return Settings::GameRoomMaxSpecialTournamentsCount();
}

int RoomTournaments::CountAvailable() const {
    // Only special tournaments that are still open use up the limit: with a limit of 3, two open
    // ones and one finished one leave 1. The result is negative if more are open than the limit
    // allows.
    return MaxSpecialTournaments() - int(std::ranges::count_if(_tournaments, [](auto& tournament) {
        return tournament->Model->Status == OPEN && tournament->Model->Type == LexaroTournamentType::SPECIAL;
    }));
}

bool RoomTournaments::CanCreate() const {
    // Every role except MEMBER passes here, whereas CreateWithTime insists on LEADER.
    return Room->SelfRole() != GameRoomMemberRole::MEMBER && CountAvailable() > 0;
}

void RoomTournaments::OpenForm() {
    Service<IPopupsService>()->OpenPopup(
        Make<TournamentFormPopup::Config>(Room->Id, Room->Locale, MaxSpecialTournaments()));
}

void RoomTournaments::CreateWithTime(TimeSpan playerTime) {
    if (Room->SelfRole() != GameRoomMemberRole::LEADER) {
        return Log::Error("You need to be the room leader to create a custom special tournaments");
    }
    if (playerTime <= TimeSpan()) {
        return Log::Error("Timelimit needs to be greater than 0 to create a custom tournament");
    }
    auto request = Make<CreateTournamentRequest>();
    request->Name = Concat("Custom ", FormatTime(playerTime, TimeRangeDisplay::SHORT_WITHOUT_ZEROES));
    request->MaxPlayers = TournamentModel::PLAYERS_PER_BRACKET;
    request->PlayersPerMatch = 2;
    request->PlayerTime = playerTime;
    request->Locale = Room->Locale;
    // Cancelling the loading screen arrives as a failed answer, so it leads to the error popup as
    // well.
    RequestBehindLoadingScreen(this, Api::CreateTournament(request, Room->Id), [this](const auto& answer) {
        if (answer->IsSuccess) {
            Sync();
        } else {
            OpenRoomErrorPopup(answer->Error);
        }
    });
}

// ---- The view ----

namespace {

// Reacts to two kinds of change: OnModelUpdate handles a new list or a changed room and reconnects
// to the tournaments, while a change within one tournament only needs ShowLists.
class RoomTournamentsVM final : public ViewModel<RoomTournaments> {
    enum class TournamentSectionTab : int32_t { ALL = 0, MY_ENTRIES = 1 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _openTournaments, _activeTournaments, _hasActiveTournaments,
            _showOpenTournamentSection, _hasRunning, _noResults, _isLoadingTournaments, _canCreateTournament,
            _tournamentsLeft, _createTournament, _selectedTournamentTab, _showAll, _showMine);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The player's role in the room decides whether the player can create tournaments.
        _roomChanges = Model()->Room->OnChange([this] { OnModelUpdate(); });
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        // The callbacks capture this view model, so the old room and its tournaments would
        // otherwise go on calling it after the unbinding.
        _roomChanges.End();
        _tournamentChanges.Clear();
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // The list may have changed, so the connections are made anew. Without clearing, each
        // update would add another connection per tournament, and one change would rebuild the
        // lists several times.
        _tournamentChanges.Clear();
        for (auto& tournament : Model()->All()) {
            _tournamentChanges += tournament->Model->OnChange([this] { ShowLists(); });
        }
        ShowLists();
    }
    void ShowLists() {
        auto modelsWhere = [this](auto isMatch) {
            std::vector<Ref<TournamentModel>> models;
            for (auto& tournament : Model()->All()) {
                if (isMatch(*tournament->Model)) models.push_back(tournament->Model);
            }
            return models;
        };
        // Take A that can be joined, B that the player has joined and that is closed to joining,
        // and C that is neither. The open list is A on both tabs; the active list is B and C on
        // ALL, but only B on MY_ENTRIES.
        const bool onlyMine = _selectedTournamentTab.Value() == TournamentSectionTab::MY_ENTRIES;
        _openTournaments.Update(modelsWhere([](auto& t) { return t.CanJoin(); }), false);
        _activeTournaments.Update(
            modelsWhere([=](auto& t) { return onlyMine ? t.HasJoined() : !t.CanJoin(); }), false);
        _activeTournaments.Sort();  // one of them may have begun or ended
        _hasActiveTournaments.Set(_activeTournaments.Any());
        // Unlike `_hasActiveTournaments`, this ignores the selected tab, so it stays true when
        // MY_ENTRIES is empty but others are playing.
        _hasRunning.Set(!modelsWhere([](auto& t) { return !t.CanJoin(); }).empty());

        // Exactly one of the last three flags ends up true. Without open tournaments it is loading
        // during a request, then the section if the player can create one, or else no results.
        // With open tournaments the section stays visible even during a reload.
        const bool isEmpty = !_openTournaments.Any();
        const bool isLoading = Model()->IsLoading();
        // Must be set before `_noResults` and `_showOpenTournamentSection`, which read it.
        _canCreateTournament.Set(Model()->CanCreate());
        _tournamentsLeft.Set(Model()->CountAvailable());
        _isLoadingTournaments.Set(isEmpty && isLoading);
        _noResults.Set(isEmpty && !isLoading && !_canCreateTournament);
        _showOpenTournamentSection.Set(!isEmpty || (!isLoading && _canCreateTournament));
    }
    void Select(TournamentSectionTab tab) {
        _selectedTournamentTab.Set(tab);
        // Choosing a tab doesn't change the model, so nothing else would rebuild the lists.
        ShowLists();
    }

    Connection _roomChanges;
    Connections _tournamentChanges;
    Observable<int> _tournamentsLeft;  // how many more can be created
    ObservableList<Ref<TournamentModel>> _openTournaments, _activeTournaments;
    Observable<bool> _hasActiveTournaments, _hasRunning, _showOpenTournamentSection, _noResults,
        _isLoadingTournaments, _canCreateTournament;
    Observable<TournamentSectionTab> _selectedTournamentTab;
    Observable<Action<>> _createTournament{[this] { Model()->OpenForm(); }};
    Observable<Action<>> _showAll{[this] { Select(TournamentSectionTab::ALL); }};
    Observable<Action<>> _showMine{[this] { Select(TournamentSectionTab::MY_ENTRIES); }};
};

}

void RegisterRoomTournaments() {
    REGISTER_PARTS(RoomTournamentsVM);
}

}
