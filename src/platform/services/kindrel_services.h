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
    bool OfflineIsError = false;  // a lost connection is an answer: nobody waits for the server
    bool AllowNetworkRequestBatching = true;
    size_t FilePersistenceMaximumBytesSize = 10 << 20;
    bool UseSuperFresh = false;  // the platform knows the commodities, and so their caps and recharges
    bool IsBuffsServiceEnabled = false;
    bool StackTimeBasedBuffsByType = false;  // a second one of a kind makes the first last longer
    bool IsDLCEnabled = false;  // packages of content that the server offers
    uint64_t MaxDlcStorageSize = 200 << 20;
    std::set<Text> FrozenDLCItems = {};  // packages that came with the program and stay as they are
    bool IsOfflineEnabled = false;  // what the player does without a server counts, and is told to it later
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
