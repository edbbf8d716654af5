// Who of those with whom the player has a game is online now. He hears of it in the lobby, now and then.
#pragma once
#include "base/signal.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class LiveMatches;
struct GameDetailDto;
struct LexaroPlayerModel;

class OnlineOpponents : public Tracked {
public:
    explicit OnlineOpponents(LiveMatches& live);
    std::vector<int> UserIds() const;  // the closest first

private:
    void Check();
    void Take(std::vector<Ref<LexaroPlayerModel>> players);
    void Notify();
    std::pair<Ref<LexaroPlayerModel>, Ref<GameDetailDto>> FindWhoWaits() const;

    LiveMatches& _live;
    std::vector<Ref<LexaroPlayerModel>> _players;
    Routines _notification;
    TickerTimeout _rest;       // after they were asked: popups come and go
    bool _isCheckDue = false;  // when it is over
    Connections _connections;
};

}
