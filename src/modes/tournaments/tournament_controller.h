// Controls one tournament of a game room: keeps the model up to date, joins, and opens the player's matches.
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
    Ref<NavigationModel> EntryPoint;  // opened after a lost match; null: the player returns to the lobby

    void Update(const LexaroTournamentDto& record);
    void Sync(Answer<bool> onDone = nullptr);  // calls during a request wait for its answer, too

    // Keeps the matches up to date until the returned object is released.
    Ref<Object> SubscribeToMatches();

    void Open() const;
    void Join();
    void PlayMatch();  // opens the player's current match
    void UpdateCurrentMatch();  // called when the list of the player's games has changed
    bool IsPlayersTurn() const;

private:
    void OnSynced(const LexaroTournamentUserDto& answer);
    void OnMatchesChanged(const std::vector<Ref<LexaroTournamentMatchDto>>& matches);

    std::vector<Answer<bool>> _syncCallbacks;
    bool _wasOnTurn = false;
    Weak<TournamentChannel> _matchChannel;
};

}
