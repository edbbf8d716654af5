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
    void CheckOpponents();
    void SetOnlinePlayers(std::vector<Ref<LexaroPlayerModel>> players);
    void NotifyPlayer();
    // An online opponent who waits for the player's move, and the game. Both are null if there is none.
    std::pair<Ref<LexaroPlayerModel>, Ref<GameDetailDto>> FindWaitingOpponent() const;

    LiveMatches& _live;
    std::vector<Ref<LexaroPlayerModel>> _onlinePlayers;
    Routines _notification;
    TickerTimeout _checkPause;  // while it runs, the opponents aren't asked again
    bool _isCheckDue = false;  // asks them when the pause is over
    Connections _connections;
};

}
