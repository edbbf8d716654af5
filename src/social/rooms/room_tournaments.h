// The tournaments of a game room. They are kept up to date while the room's screen is open.
#pragma once
#include "modes/tournaments/tournament_controller.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

struct LexaroTournamentDto;

class RoomTournaments : public ModelBase, public Tracked {
public:
    explicit RoomTournaments(Ref<GameRoomModel> room) : Room(std::move(room)) {}
    const Ref<GameRoomModel> Room;

    void StartUpdates();
    void StopUpdates();
    bool IsLoading() const { return _isLoading; }
    const std::vector<Ref<TournamentController>>& All() const { return _tournaments; }
    bool HasTournament(const Text& id) const;

    // The leader and the admins can create special tournaments.
    static int MaxSpecialTournaments();  // how many of them can be open at once
    int CountAvailable() const;  // how many more can be created
    bool CanCreate() const;
    void OpenForm();  // the player fills in a form
    void CreateWithTime(TimeSpan playerTime);  // for developers: any time, not only those in the form

private:
    void Sync();
    void UpdateAll(const std::vector<Ref<LexaroTournamentDto>>& records);
    void Update(const LexaroTournamentDto& record);

    std::vector<Ref<TournamentController>> _tournaments;
    std::vector<Ref<Object>> _matchSubscriptions;
    Connections _screenConnections;
    bool _isOpen = false, _isLoading = false;
};

void RegisterRoomTournaments();

}
