// Restarts the client without ending the program.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class ITeardownService : public virtual IBaseService {
public:
    // The restart happens when the player comes back after a long pause. If one request has asked to
    // clear the cache or to log out, this can't be taken back by a later one.
    virtual void QueueTeardown(const Text& reason, bool clearDiskCache, bool logout = false) = 0;
    virtual void Teardown(const Text& reason, bool clearDiskCache, bool logout = false) = 0;  // at once
    // Returns whether a restart has begun.
    virtual bool TryTeardownAfterPause(TimeSpan pauseDuration, bool isPausedByAd) = 0;
};

}
