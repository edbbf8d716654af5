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
    void RequestStatus(
        const std::vector<int>& players, Function<void()> onAnswered, Function<void()> onSilent);

    void UpdateOwnStatus();  // doesn't tell the opponents
    void OnStatusRequested(int opponentId);
    void OnStatusReceived(int opponentId, const ValueContextMessageDto& message);
    void OnTiles(int opponentId);  // tiles show that their player is active

private:
    // A timer that calls `onPassed` when nothing has been heard of the opponent for some seconds.
    struct Silence {
        Silence(const Setting<float>& seconds, Function<void()> onPassed);
        void Restart();
        void Stop();

        bool HasPassed = false;
        const Setting<float>& seconds;
        Function<void()> onPassed;
        DelayedCallback timer{[this] {
            HasPassed = true;
            onPassed();
        }};
    };

    LivePVPStatus OwnStatus() const;
    // Tells the watched opponents, unless the change doesn't matter to them. `onlyActive` leaves out those
    // who haven't been seen lately.
    void ChangeOwnStatus(LivePVPStatus status, const Text& context, bool onlyActive);
    LivePVPStatus AdjustForSilence(LivePVPStatus status) const;  // takes the opponent's silence into account
    void UpdateOpponentStatuses();
    void SendAlive();
    void RestartTurnTimers();
    void OnOpponentGone();
    void TryCompleteRequest();
    void OnRequestTimeout();

    LiveMatches& _live;
    bool _isWatchingAdvert = false;
    Function<void()> _onAnswered, _onSilent;
    DelayedCallback _requestTimeout{[this] { OnRequestTimeout(); }};
    DelayedCallback _aliveTimer{[this] { SendAlive(); }};
    Silence _thinking, _inactive, _background, _offline;
    Connection _turnConnection;
    Connections _connections;
};

}
