// A room's tournaments: which one can enter, which run, and how many more may be made. Followed while the room's screen is open.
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

    // Special ones, which the leader and his admins make.
    static int Most();
    int Available() const;
    bool CanCreate() const;
    void Create();
    void CreateWith(TimeSpan playerTime);  // for developers: the form offers only some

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
