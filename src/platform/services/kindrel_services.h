// Starts and ends the platform. Most of its services are created when they are first used. Initialize only
// creates what must exist before the first request.
#pragma once
#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

struct KindrelServicesConfiguration {
    std::string ServerUrl;
    int MaxConcurrentApiRequests = 5;
    double NetworkTimeoutSeconds = 10;
    bool Treat503AsOffline = true;
    bool OfflineIsError = false;  // without a connection, requests fail instead of waiting for the server
    bool AllowNetworkRequestBatching = true;
    size_t FilePersistenceMaximumBytesSize = 10 << 20;
    bool UseSuperFresh = false;  // registers CommodityService, so that caps and recharges are known
    bool IsBuffsServiceEnabled = false;
    bool StackTimeBasedBuffsByType = false;  // a second buff of the same type extends the first one
    bool IsDLCEnabled = false;               // registers DownloadableContentService
    uint64_t MaxDlcStorageSize = 200 << 20;
    std::set<Text> FrozenDLCItems = {};  // packages for which the installed version is always used
    // Purchases and quests also work without a connection. The server is told later.
    bool IsOfflineEnabled = false;
};

struct KindrelServicesInitializedEvent {};
struct ShutDownEvent {};

class KindrelServices {
public:
    // Raises KindrelServicesInitializedEvent as soon as the player of the last session is known.
    void Initialize(const KindrelServicesConfiguration& config);
    bool IsInitialized() const { return _isInitialized; }

    // Called before the client restarts. Writes all files to the disk, and drops all requests.
    void DrainAllPendingWork(Answer<> onComplete);

    void ShutDown();  // called automatically when the program ends

private:
    Routine FinishPendingWork(Answer<> onComplete);

    bool _isInitialized = false;
    Connection _shutdownConnection;
    Routines _routines;
};

}
