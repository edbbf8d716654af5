// The platform's start and end. Its services are made when somebody looks them up; what must be there before the first
// request stands here.
#pragma once
#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

struct KindrelServicesConfiguration {
    std::string ServerUrl;
    int MaxConcurrentApiRequests = 5;
    double NetworkTimeoutSeconds = 10;
    bool Treat503AsOffline = true;
    bool AllowNetworkRequestBatching = true;
    size_t FilePersistenceMaximumBytesSize = 10 << 20;
};

struct KindrelServicesInitializedEvent {};
struct ShutDownEvent {};

class KindrelServices {
public:
    // KindrelServicesInitializedEvent follows once it is known who was signed in.
    void Initialize(const KindrelServicesConfiguration& config);
    bool IsInitialized() const { return _isInitialized; }

    // Before the client starts anew: files are written, requests dropped.
    void DrainAllPendingWork(Answer<> onComplete);

    void ShutDown();  // by itself at the program's end

private:
    Routine Drain(Answer<> onComplete);

    bool _isInitialized = false;
    Connection _shuttingDown;
    Routines _routines;
};

}
