// Tells the client that the player has turned away and come back, and for how long. After a long time away the teardown
// service may start the client anew instead.
#pragma once
#include "platform/foundation/clock.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ApplicationPauseHandler {
public:
    ApplicationPauseHandler();
    void PauseEvent(bool isPaused);  // after the clock's update
    void Slept(TimeSpan duration);  // the machine has, with the window open

private:
    DateTime _lastPauseTime;
    bool _isPaused = false, _isPausedByAd = false;
    Connection _adsOverlay;
};

}
