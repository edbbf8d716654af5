// Finds out which opponents of the player's games are online, and sometimes tells the player about one of
// them in the lobby.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class LiveMatches;
struct GameDetailDto;
struct LexaroPlayerModel;

class OnlineOpponents : public Tracked {
public:
    explicit OnlineOpponents(LiveMatches& live);
    std::vector<int> UserIds() const;  // friends first

private:
    void Check();
    void Take(std::vector<Ref<LexaroPlayerModel>> players);
    void Notify();
    // An online opponent who waits for the player's move, and the game. Both are null if there is none.
    std::pair<Ref<LexaroPlayerModel>, Ref<GameDetailDto>> FindWhoWaits() const;

    LiveMatches& _live;
    std::vector<Ref<LexaroPlayerModel>> _players;
    Routines _notification;
    TickerTimeout _rest;  // while it runs, the opponents aren't asked again
    bool _isCheckDue = false;  // asks them when the pause is over
    Connections _connections;
};

}
