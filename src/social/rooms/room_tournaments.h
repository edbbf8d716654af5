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

    void Open();
    void Close();
    bool IsLoading() const { return _isLoading; }
    const std::vector<Ref<TournamentController>>& All() const { return _tournaments; }
    bool Has(const Text& id) const;

    // The leader and the admins can create special tournaments.
    static int Most();  // how many of them can be open at once
    int Available() const;  // how many more can be created
    bool CanCreate() const;
    void Create();  // the player fills in a form
    void CreateWith(TimeSpan playerTime);  // for developers: any time, not only those in the form

private:
    void Sync();
    void Take(const std::vector<Ref<LexaroTournamentDto>>& records);
    void Update(const LexaroTournamentDto& record);

    std::vector<Ref<TournamentController>> _tournaments;
    std::vector<Ref<Object>> _listening;
    Connections _whileOpen;
    bool _isOpen = false, _isLoading = false;
};

void RegisterRoomTournaments();

}
