// Holds one model for each player. GetPlayer returns the model at once and fills it when the server has
// answered. Players that are looked up in the same frame are requested together.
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
    Player FindKnownPlayer(int userId) const;  // null if the player hasn't been looked up yet

private:
    Player FindOrAddPlayer(int userId);  // sends no request
    bool IsValid(const Player& player) const;

    void Refresh(int userId);
    Routine SendPendingAtEndOfFrame();
    void FetchPlayers(std::vector<int> userIds, Answer<Players> callback);
    Player Take(const Ref<BasePlayer>& record);
    void AnswerWaitingCallers(int userId);
    void RetryLater();

    std::map<int, Player> _players;
    std::map<int, Player> _hardCodedPlayers;  // players without an account
    std::vector<int> _pendingIds;  // ids to be requested at the end of this frame
    std::set<int> _requestedIds;    // ids that have been requested
    std::map<int, std::vector<Answer<Player>>> _waitingCallbacks;  // for players without valid data
    TickerTimeout _retryTimer;
    Routines _routines;
    Service<ILexaroProfileService> _profile;
};

}
