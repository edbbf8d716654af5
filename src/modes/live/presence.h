// Tells the opponents whether the player is there, playing or away, and keeps track of what they tell.
#pragma once
#include "base/function.h"
#include "base/signal.h"
#include "framework/shell/delayed_callback.h"
#include "modes/live/live_model.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

class LiveMatches;
struct ValueContextMessageDto;

class LivePresence {
public:
    explicit LivePresence(LiveMatches& live);

    void OnOpenBoard(const std::vector<int>& opponents);
    void OnCloseBoard();
    void OnSessionStarted();
    void OnSessionEnded();

    // Asks the players for their status, or all watched opponents if `players` is empty. Calls `onAnswered`
    // when all have answered. Calls `onSilent` instead if they are all offline, or if one of them hasn't
    // answered in time. A new request replaces the last one, whose functions aren't called any more.
    void Ask(const std::vector<int>& players, Function<void()> ready, Function<void()> silent);

    void UpdateOwn();  // doesn't tell the opponents
    void OnAsked(int by);
    void OnTold(int by, const ValueContextMessageDto& message);
    void OnTiles(int by);  // tiles show that their player is active

private:
    // A timer that calls `onPassed` when nothing has been heard of the opponent for some seconds.
    struct Silence {
        Silence(const Setting<float>& seconds, Function<void()> passed);
        void Restart();
        void Stop();

        bool HasPassed = false;
        const Setting<float>& seconds;
        Function<void()> passed;
        DelayedCallback timer{[this] {
            HasPassed = true;
            passed();
        }};
    };

    LivePVPStatus OwnStatus() const;
    // Tells the watched opponents, unless the change doesn't matter to them. `onlyActive` leaves out those
    // who haven't been seen lately.
    void SetOwn(LivePVPStatus status, const Text& context, bool onlyActive);
    LivePVPStatus Soften(LivePVPStatus status) const;  // takes the opponent's silence into account
    void Refresh();
    void SendAlive();
    void OnTurn();
    void OnGone();
    void Settle();
    void OnSilent();

    LiveMatches& _live;
    bool _isWatchingAdvert = false;
    Function<void()> _ready, _silent;
    DelayedCallback _patience{[this] { OnSilent(); }};
    DelayedCallback _alive{[this] { SendAlive(); }};
    Silence _thinking, _inactive, _background, _offline;
    Connection _turns;
    Connections _connections;
};

}
