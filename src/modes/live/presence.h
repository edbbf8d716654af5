// Who is at the board, who thinks, and who has gone: the player tells his opponents, and hears of them.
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

    // Asks those players, or else all that are watched. `ready` when all have answered, `silent` when somebody has not in time.
    void Ask(const std::vector<int>& players, Function<void()> ready, Function<void()> silent);

    void UpdateOwn();  // without telling anybody
    void OnAsked(int by);
    void OnTold(int by, const ValueContextMessageDto& message);
    void OnTiles(int by);  // he is at it

private:
    // Nothing was heard for so long.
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
    void SetOwn(LivePVPStatus status, const Text& context, bool onlyActive);
    LivePVPStatus Soften(LivePVPStatus status) const;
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
