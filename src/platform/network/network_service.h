// Sends all requests to the game server. It queues them, puts them into batches, signs them, sends them until
// the server answers, and calls back on the main thread.
//
//   Service<NetworkService> _network;
//   auto request = NetworkRequestFactory::CreateNetworkRequest(Api::ListBlockedUsers(), callback);
//   _network->QueueNetworkRequest(request);
//
// Normally, only an answer of the server ends a request. If the connection is lost or the server is busy, the
// request is sent again. The server carries it out only once, even if it arrives twice. To be used on the
// main thread only.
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

    // ---- Settings, for requests that are sent from now on ----
    std::string BaseUrl;
    Text SessionToken;  // of the user who is signed in
    Text GuestId;  // used instead while the server has no account for the player
    double NetworkTimeoutSeconds = 10;  // without a byte sent or received
    bool AllowNetworkRequestBatching = true;
    bool Treat503AsOffline = true;
    // If the connection is lost, requests end with an error instead of waiting for the server.
    bool OfflineIsError = false;
    // The same, but a request that times out is sent up to four times. The client never counts as offline.
    bool AlwaysOnline = false;
    bool ForceOffline = false;  // only client actions are still sent
    int MaxNumberOfConcurrentApiRequests() const { return _limiter.MaxConcurrency(); }
    void SetMaxNumberOfConcurrentApiRequests(int value) { _limiter.SetMaxConcurrency(value); }

    // ---- Requests (network_service.cpp) ----
    void QueueNetworkRequest(Ref<NetworkRequest> request);
    void Flush();  // sends the waiting requests now
    void Reset();  // drops all requests without calling back
    // Whether all requests have ended. Those of low priority that still wait for others don't count.
    bool IsIdle() const;
    // Drops a request without calling back. Returns false if it has been sent already.
    bool ForceStopNetworkRequest(NetworkRequest& request);

    struct FinishedRequest {
        Text RequestId;
        int HttpStatusCode;
        size_t PayloadLength;
    };
    // The request in these signals may be a batch. The requests in a batch don't raise them.
    Signal<Ref<NetworkRequest>> NetworkRequestQueued;
    Signal<Ref<NetworkRequest>> NetworkRequestStarted;  // is about to be sent for the first time
    Signal<FinishedRequest> NetworkRequestFinished;
    // The request's id, the answer, and the seconds that it took to read the answer.
    Signal<Text, Ref<Response>, double> NetworkRequestFinishedProcessing;
    // Raised when the client goes offline, and when a request is going to be sent again.
    Signal<> NetworkRequestFailed, NetworkRequestRetried;
    Signal<int, Text> GuestReceived;  // user id and session token of a new guest

    // ---- The connection (connectivity.cpp) ----
    bool IsOnline() const { return _isOnline; }  // according to the last request
    // Whether requests can be sent: there is a network, and neither maintenance nor ForceOffline stops them.
    bool HasNetworkConnectivity() const;
    bool HasNetworkConnectivityForRequest(const NetworkRequest& request) const;
    // The device's time until the server has answered for the first time.
    std::optional<DateTime> ApproximateServerTime() const override { return _serverTime.UtcNow(); }

private:
    Routine FlushAtEndOfFrame();
    void EnqueueNetworkRequest(Ref<NetworkRequest> request);
    Routine DoNetworkRequest(Ref<NetworkRequest> request);
    Routine SendUntilAnswered(Ref<NetworkRequest> request, Engine::HttpRequest http,
        ApiRequestTracker* tracker, std::optional<Engine::HttpResponse>* answer);
    // Ends a request that the server hasn't answered.
    void GiveUp(const Ref<NetworkRequest>& request, ApiRequestTracker* tracker, bool hasTimedOut);
    Routine DeliverAnswer(Ref<NetworkRequest> request, Engine::HttpResponse answer, Text sessionToken,
        ApiRequestTracker* tracker);
    void UpdateServerState(const Engine::HttpResponse& answer, const HttpReply& reply);

    void SetOnline(bool online, const char* reason = nullptr);
    RoutineHandle Reconnect();  // runs until the server answers again
    Routine WaitUntilOnline();
    Routine PingUntilAnswered(double pauseSeconds, Function<bool()> canPing);
    void SetOnMaintenance(bool on, const Text& message = nullptr);
    Routine WaitUntilMaintenanceEnds();

    Service<ISerializer> _serializer;
    Service<DeviceInfo> _device;
    std::vector<Ref<NetworkRequest>> _deferredRequests;  // wait for the next flush
    std::vector<Weak<NetworkRequest>> _unansweredRequests;  // all requests that may still call back
    PriorityConcurrencyLimiter _limiter{5};
    bool _isOnline = true;
    bool _serverOnMaintenance = false;
    SlowNetwork _slowNetwork;
    ServerDateTime _serverTime{DateTime::UtcNow()};
    RoutineHandle _flushRoutine, _reconnectRoutine, _maintenanceRoutine;
    Routines _routines;
};

}
