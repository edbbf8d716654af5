#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

// Starts the client anew without ending the program.
class ITeardownService : public virtual IBaseService {
public:
    // Once the player comes back from a long enough pause. What one request asks for, a later one doesn't withdraw.
    virtual void QueueTeardown(const Text& reason, bool clearDiskCache, bool logout = false) = 0;
    virtual void Teardown(const Text& reason, bool clearDiskCache, bool logout = false) = 0;  // now
    virtual bool TryTeardownAfterPause(TimeSpan pauseDuration, bool isPausedByAd) = 0;  // whether it did
};

}
