#pragma once
#include "app/startup/api/startup_service.h"
#include "base/routine.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class TeardownService : public BaseService, public ITeardownService {
public:
    void QueueTeardown(const Text& reason, bool clearDiskCache) override;
    void Teardown(const Text& reason, bool clearDiskCache) override;
    bool TryTeardownAfterPause(TimeSpan pauseDuration, bool isPausedByAd) override;

private:
    Routine Restart();

    Text _reason;  // of a restart that is still to come
    bool _clearDiskCache = false;
    Service<IStartupService> _startup;
    RoutineHandle _restarting;
    Routines _routines;
};

}
