// Implements ITeardownService: restarts the client without ending the program.
#pragma once
#include "base/routine.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class TeardownService : public BaseService, public ITeardownService {
public:
    void QueueTeardown(const Text& reason, bool clearDiskCache, bool logout) override;
    void Teardown(const Text& reason, bool clearDiskCache, bool logout) override;
    bool TryTeardownAfterPause(TimeSpan pauseDuration, bool isPausedByAd) override;

protected:
    void Init() override;

private:
    void RefreshConfig();
    Routine Restart();
    Routine ClearLocalState();

    // The restart that was requested but hasn't begun. _reason is absent if there is none.
    Text _reason;
    bool _clearDiskCache = false, _logout = false;

    // These come from the server's settings. Commands of the console can change them.
    bool _clearPrefs = false;
    struct {
        bool active = false;
        int secondsToRestart = 0;
    } _background;

    Service<IStartupService> _startup;
    RoutineHandle _restarting;
    Routines _routines;
};

}
