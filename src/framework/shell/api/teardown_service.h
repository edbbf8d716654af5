#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

// Starts the client anew without ending the program.
class ITeardownService : public virtual IBaseService {
public:
    virtual bool TryTeardownAfterPause(TimeSpan pauseDuration, bool isPausedByAd) { return (void)pauseDuration, (void)isPausedByAd, false; }  // whether it did
};

}
