// One tournament of a game room: keeps its model in step with the server, enters the player, and leads him to his matches.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/navigation_model.h"
#include "modes/api/tournament_models.h"

namespace Lexaro {

struct GameDetailDto;
struct LexaroTournamentUserDto;
struct TournamentChannel;

class TournamentController : public Object, public Tracked {
public:
    explicit TournamentController(const Text& id);
    const Text Id;
    const Ref<TournamentModel> Model;
    Ref<NavigationModel> EntryPoint;  // where a lost match leads; none: home

    void Update(const LexaroTournamentDto& record);
    void Sync(Answer<bool> done = nullptr);  // all who ask meanwhile share one request

    // Its matches change for as long as anybody keeps what this returns.
    Ref<Object> Listen();

    void Open() const;
    void Join();
    void PlayMatch();  // the one that waits for him
    void FindMatch();  // the list of his games has changed
    bool IsPlayersTurn() const;

private:
    void OnSynced(const LexaroTournamentUserDto& answer);
    void OnMatches(const std::vector<Ref<LexaroTournamentMatchDto>>& matches);

    std::vector<Answer<bool>> _waiting;
    bool _wasOnTurn = false;
    Weak<TournamentChannel> _listening;
};

}
