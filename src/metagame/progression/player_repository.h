// One model for each player. It is handed out at once and filled in when the server has answered; all who are looked up
// within a frame are asked for together.
#pragma once
#include "base/routine.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class ILexaroProfileService;

class PlayerRepository : public Tracked {
public:
    using Player = ILexaroPlayerService::Player;
    using Players = ILexaroPlayerService::Players;

    PlayerRepository();

    Player GetPlayer(int userId, Answer<Player> callback);
    void GetPlayers(const std::vector<int>& userIds, Answer<Players> callback);
    Player Known(int userId) const;  // or null

private:
    Player Lookup(int userId);  // asks nobody
    bool IsValid(const Player& player) const;

    void Refresh(int userId);
    Routine SendPendingAtEndOfFrame();
    void Fetch(std::vector<int> userIds, Answer<Players> callback);
    Player Take(const Ref<BasePlayer>& record);
    void AnswerWaiting(int userId);
    void RetryLater();

    std::map<int, Player> _players;
    std::map<int, Player> _hardCoded;  // those without an account
    std::vector<int> _pending;  // to be asked for when this frame ends
    std::set<int> _underWay;
    std::map<int, std::vector<Answer<Player>>> _waiting;  // for a player of whom nothing is known yet
    TickerTimeout _retry;
    Routines _routines;
    Service<ILexaroProfileService> _profile;
};

}
