// After a live match: the next one, for which either may ask, and a rest from those who keep declining.
#pragma once
#include "base/ordered_map.h"
#include "framework/mvvm/action.h"
#include "framework/shell/delayed_callback.h"

namespace Lexaro {

class LiveMatches;
struct ValueContextMessageDto;

// Whoever asks first creates the game; when both do at once, the one with the lower id. If it doesn't come, the other creates it
// after all: the server gives both the same.
class LiveRematch {
public:
    explicit LiveRematch(LiveMatches& live) : _live(live) {}

    void Try(Action<> create);
    void OnSessionStarted();
    void OnSessionLeft() { _isTrying = false; }
    void OnCloseBoard();
    bool IsWanted() const { return _isWanted; }  // whoever of the two creates the game
    void OnAsked(int by);
    void OnTold(int by, const ValueContextMessageDto& message);

private:
    void Create();

    LiveMatches& _live;
    bool _isTrying = false, _isWanted = false;
    Action<> _create;
    DelayedCallback _patience{[this] { Create(); }};
};

// Who declines twice within half a minute is left alone for five. Kept on this device.
class InviteBlocks {
public:
    explicit InviteBlocks(LiveMatches& live);

    void OnDeclined(int userId);
    bool IsBlocked(int userId) const;
    bool IsCurrentGameBlocked() const;
    void OnOpenBoard();  // the session becomes available again when the time is up
    void OnCloseBoard() { _unblock.Stop(); }

private:
    using Times = OrderedMap<int, DateTime>;
    static Times Load(const char* key);
    static void Keep(const char* key, const Times& times);

    LiveMatches& _live;
    Times _declined, _blocked;  // until when
    DelayedCallback _unblock;
};

}
