// Raises ApplicationPauseEvent when the player leaves the game and when the player comes back. After a long
// absence, the teardown service may restart the client instead.
#pragma once
#include "platform/foundation/clock.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ApplicationPauseHandler {
public:
    ApplicationPauseHandler();
    void PauseEvent(bool isPaused);  // to be called after the clock's update
    void HandleSleep(TimeSpan duration);   // the machine has slept for this time, with the window open

private:
    DateTime _lastPauseTime;
    bool _isPaused = false, _isPausedByAd = false;
    Connection _adsConnection;
};

}
