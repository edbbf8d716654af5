// What comes after a live match: a rematch, which either player can ask for, and a break for players who keep
// declining invitations.
#pragma once
#include "base/ordered_map.h"
#include "framework/mvvm/action.h"
#include "framework/shell/delayed_callback.h"

namespace Lexaro {

class LiveMatches;
struct ValueContextMessageDto;

// Lets the two players agree on who creates the game of the rematch. That is the player who asks first, or
// the one with the lower id if both ask at the same time. If the game doesn't come, the other player creates
// it after a while. The server then gives both players the same game.
class LiveRematch {
public:
    explicit LiveRematch(LiveMatches& live) : _live(live) {}

    // The player wants a rematch. `create` is called, at most once, if this client has to create its game.
    void Request(Action<> create);
    void OnSessionStarted();
    void OnSessionLeft() { _offersToCreate = false; }
    void OnCloseBoard();
    bool IsRequested() const { return _isRequested; }  // the player has asked for a rematch
    void OnWishRequested(int opponentId);
    void OnWishReceived(int opponentId, const ValueContextMessageDto& message);

private:
    void CreateGame();

    LiveMatches& _live;
    bool _offersToCreate = false;  // the player offers to create the game
    bool _isRequested = false;
    Action<> _create;
    DelayedCallback _gameTimeout{[this] { CreateGame(); }};
};

// Keeps a list of the opponents who have declined invitations. If an opponent declines twice within half a
// minute, the player can't invite that opponent for five minutes. The list is stored on this device.
class InviteBlocks {
public:
    explicit InviteBlocks(LiveMatches& live);

    void OnDeclined(int userId);
    bool IsBlocked(int userId) const;
    bool IsCurrentGameBlocked() const;
    void OnOpenBoard();  // waits for the end of the opponent's block
    void OnCloseBoard() { _unblockTimer.Stop(); }

private:
    using ExpiryTimes = OrderedMap<int, DateTime>;
    static ExpiryTimes LoadExpiryTimes(const char* key);
    static void SaveExpiryTimes(const char* key, const ExpiryTimes& times);

    LiveMatches& _live;
    ExpiryTimes _declineCountsUntil, _blockedUntil;  // user ids, and when their entries end
    DelayedCallback _unblockTimer;
};

}
