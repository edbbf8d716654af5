// The one road to the game server. A factory makes a request, this queues it, puts it into a batch, signs it, sends it
// until it is answered, and calls back on the main thread.
//
//   Service<NetworkService> _network;
//   _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::ListBlockedUsers(), callback));
//
// Only an answer of the server ends a request: neither a lost connection nor a busy server does. One that comes to the
// server twice is done once. Main thread only.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_request.h"
#include "platform/network/priority_concurrency_limiter.h"
#include "platform/network/server_date_time.h"
#include "platform/network/time_out_yield_instruction.h"

namespace Engine {
struct HttpRequest;
struct HttpResponse;
}

namespace Kindrel {

class ApiRequestTracker;
class DeviceInfo;

class NetworkService : public Harbix::IServerClock {
public:
    static constexpr size_t MaxNumberOfRequestsPerBatch = 10;

    NetworkService() = default;
    ~NetworkService() { Reset(); }

    // ---- Settings: they count for what is sent from now on ----
    std::string BaseUrl;
    Text SessionToken;  // of whoever is signed in
    Text GuestId;  // of one whom the server does not know yet
    double NetworkTimeoutSeconds = 10;  // without a byte sent or received
    bool AllowNetworkRequestBatching = true;
    bool Treat503AsOffline = true;
    bool OfflineIsError = false;  // a lost connection is an answer: nobody waits for the server
    bool AlwaysOnline = false;  // the same, but silence is tried four times; and it never counts as offline
    bool ForceOffline = false;  // only what was done offline may still be told
    int MaxNumberOfConcurrentApiRequests() const { return _limiter.MaxConcurrency(); }
    void SetMaxNumberOfConcurrentApiRequests(int value) { _limiter.SetMaxConcurrency(value); }

    // ---- Asking (network_service.cpp) ----
    void QueueNetworkRequest(Ref<NetworkRequest> request);
    void Flush();  // what waits leaves now
    void Reset();  // drops all requests; nobody is called back
    bool IsIdle() const;  // all that was asked is answered, but for what waits for company
    // one that has not left yet; nobody is called back. False: it has
    bool ForceStopNetworkRequest(NetworkRequest& request);

    struct Finished {
        Text RequestId;
        int HttpStatusCode;
        size_t PayloadLength;
    };
    // All tell of what travels: a request by itself, or a batch.
    Signal<Ref<NetworkRequest>> NetworkRequestQueued;
    Signal<Ref<NetworkRequest>> NetworkRequestStarted;  // its turn has come
    Signal<Finished> NetworkRequestFinished;
    // its id, the answer, and how many seconds it took to read it
    Signal<Text, Ref<Response>, double> NetworkRequestFinishedProcessing;
    // the server was lost; what was on its way goes again
    Signal<> NetworkRequestFailed, NetworkRequestRetried;
    Signal<int, Text> GuestReceived;  // the guest's account, and its token

    // ---- The connection (connectivity.cpp) ----
    bool IsOnline() const { return _isOnline; }  // as far as the last request could tell
    // there is a way to the server, and it is not closed for maintenance
    bool HasNetworkConnectivity() const;
    bool HasNetworkConnectivityForRequest(const NetworkRequest& request) const;
    // the device's before the first answer
    std::optional<DateTime> ApproximateServerTime() const override { return _serverTime.UtcNow(); }

private:
    Routine FlushAtEndOfFrame();
    void EnqueueNetworkRequest(Ref<NetworkRequest> request);
    Routine DoNetworkRequest(Ref<NetworkRequest> request);
    Routine SendUntilAnswered(Ref<NetworkRequest> request, Engine::HttpRequest http,
        ApiRequestTracker* tracker, std::optional<Engine::HttpResponse>* answer);
    Routine HandOver(Ref<NetworkRequest> request, Engine::HttpResponse answer, Text sessionToken,
        ApiRequestTracker* tracker);
    void LearnFrom(const Engine::HttpResponse& answer, const HttpReply& reply);

    void SetOnline(bool online, const char* reason = nullptr);
    RoutineHandle Reconnect();  // runs until the server answers again
    Routine BeOnlineAgain();
    Routine AskUntilAnswered(double pause, Function<bool()> mayAsk);
    void SetOnMaintenance(bool on, const Text& message = nullptr);
    Routine EndMaintenance();

    Service<ISerializer> _serializer;
    Service<DeviceInfo> _device;
    std::vector<Ref<NetworkRequest>> _deferred;  // wait for the next flush
    std::vector<Weak<NetworkRequest>> _unanswered;  // all that somebody waits for
    PriorityConcurrencyLimiter _limiter{5};
    bool _isOnline = true;
    bool _serverOnMaintenance = false;
    SlowNetwork _slowNetwork;
    ServerDateTime _serverTime{DateTime::UtcNow()};
    RoutineHandle _flushing, _reconnecting, _maintaining;
    Routines _routines;
};

}
