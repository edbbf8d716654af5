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
    void Try(Action<> create);
    void OnSessionStarted();
    void OnSessionLeft() { _isTrying = false; }
    void OnCloseBoard();
    bool IsWanted() const { return _isWanted; }  // the player has asked for a rematch
    void OnAsked(int by);
    void OnTold(int by, const ValueContextMessageDto& message);

private:
    void Create();

    LiveMatches& _live;
    bool _isTrying = false;  // the player offers to create the game
    bool _isWanted = false;
    Action<> _create;
    DelayedCallback _patience{[this] { Create(); }};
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
    void OnCloseBoard() { _unblock.Stop(); }

private:
    using Times = OrderedMap<int, DateTime>;
    static Times Load(const char* key);
    static void Keep(const char* key, const Times& times);

    LiveMatches& _live;
    Times _declined, _blocked;  // user ids, and when their entries end
    DelayedCallback _unblock;
};

}
