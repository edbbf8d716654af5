// The functions stand in the order in which a request passes through them, from the queue to its callback.
#include "platform/network/network_service.h"

#include "base/numbers.h"
#include "platform/foundation/api/records/client_action_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/random.h"
#include "platform/foundation/route_without_secrets.h"
#include "platform/network/api/network_events.h"
#include "platform/network/api/records/banned_event.h"
#include "platform/network/api_request_tracker.h"
#include "platform/network/batched_network_request.h"
#include "platform/network/client_action_log.h"
#include "platform/network/obfuscated_request.h"
#include "platform/network/offline_responses.h"
#include "platform/network/signed_request.h"
#include "platform/services/device_info.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

namespace {

constexpr int MaintenanceResponseCode = 569;  // not a status of HTTP, but of this server

Ref<Error> SerializationFailure(const std::exception& failure) {
    using Errors::General::SerializationError;
    return Make<Error>(SerializationError.ErrorCode, failure.what(), SerializationError.StatusCode);
}

// ---- Answers without the server, if that is enabled ----

Ref<OfflineResponses> FindOfflineResponses() {
    return CommonServiceFactory::GetServiceIfExists<OfflineResponses>();
}

// Tries to answer a request without the server. Returns true if the request has ended. The callback may have
// destroyed the NetworkService, so the caller must return then.
bool TryAnswerOffline(
    const Ref<NetworkRequest>& request, ApiRequestTracker* tracker = nullptr, const char* reason = "none") {
    if (request->IsCancelled()) return true;
    auto offline = FindOfflineResponses();
    auto answer = offline ? offline->GetResponse(*request) : nullptr;
    if (!answer) return false;
    if (tracker) tracker->End(0, reason);
    request->OnComplete(answer);
    return true;
}

// Whether a request reads data. The data should contain what the player has done offline, so the server must
// be informed of that first.
bool IsReadRequest(const NetworkRequest& request) {
    return request.HttpMethod == HttpMethod::Get || request.Endpoint.View().starts_with('$');
}
bool AreClientActionsSent() {
    auto log = CommonServiceFactory::GetServiceIfExists<ClientActionLog>();
    return !log || !log->HasPendingClientActionsToSend();
}

}

// ---- 1. The request is encoded, so that its record may change from now on, and waits for others. ----

void NetworkService::QueueNetworkRequest(Ref<NetworkRequest> request) {
    std::erase_if(_unansweredRequests, [](auto& other) { return !other; });
    _unansweredRequests.push_back(request);
    try {
        request->SerializeRequest(*_serializer.Get());
    } catch (const std::exception& failure) {
        MainThread::Post([request, error = SerializationFailure(failure)] {
            request->OnComplete(Response::Failure(error));
        });
        return;
    }
    if (request->Priority == NetworkRequestPriority::Alone) return EnqueueNetworkRequest(std::move(request));
    request->SetStatus(NetworkRequestStatus::Deferred);
    const bool isSentThisFrame = request->Priority != NetworkRequestPriority::Low;
    _deferredRequests.push_back(std::move(request));
    if (_deferredRequests.size() >= MaxNumberOfRequestsPerBatch) {
        Flush();
    } else if (isSentThisFrame && !_flushRoutine.IsRunning()) {
        _flushRoutine = _routines.Start(FlushAtEndOfFrame());
    }
}

Routine NetworkService::FlushAtEndOfFrame() {
    co_await EndOfFrame();
    _flushRoutine = {};  // requests that are queued during the flush need another one
    Flush();
}

// ---- 2. It is sent in a batch, or by itself. ----

void NetworkService::Flush() {
    std::vector<Ref<NetworkRequest>> batchable, single;
    const auto offline = FindOfflineResponses();
    for (auto& request : std::exchange(_deferredRequests, {})) {
        if (request->IsCancelled()) continue;
        const bool mayBeAnsweredOffline = offline && offline->IsProviderInstalled(*request);
        const bool isBatchable = AllowNetworkRequestBatching &&
            request->Priority != NetworkRequestPriority::Background && !IsObfuscated(*request) &&
            !mayBeAnsweredOffline;
        auto& group = isBatchable ? batchable : single;
        group.push_back(std::move(request));
    }
    if (batchable.size() > 1) {
        try {
            auto batch = Make<BatchedNetworkRequest>(batchable);
            batch->SerializeRequest(*_serializer.Get());
            batchable = {batch};
        } catch (const std::exception& failure) {
            Log::Error(failure);  // the requests are sent one by one then
        }
    }
    for (auto& request : batchable) EnqueueNetworkRequest(std::move(request));
    for (auto& request : single) EnqueueNetworkRequest(std::move(request));
}

void NetworkService::EnqueueNetworkRequest(Ref<NetworkRequest> request) {
    NetworkRequestQueued.RaiseGuarded("NetworkRequestQueued", request);
    _routines.Start(DoNetworkRequest(std::move(request)));
}

// ---- 3. It is sent until the server answers. ----

namespace {

// Requests with a lower number are sent first.
int UrgencyOf(NetworkRequestPriority priority) {
    if (priority == NetworkRequestPriority::Background) return 2;
    if (priority == NetworkRequestPriority::Low) return 1;
    return 0;
}

// With AlwaysOnline, a request that times out is sent this many times.
constexpr int MaxTimeouts = 4;

// The seconds until the next attempt. They grow with the number of failures. A random part keeps all clients
// from coming back at the same moment.
double BackOffSeconds(int failureCount) {
    return std::min(3.0, ThreadSafeRandom::Random().NextDouble() + std::ldexp(0.01, failureCount));
}

}

Routine NetworkService::DoNetworkRequest(Ref<NetworkRequest> request) {
    request->SetStatus(NetworkRequestStatus::Underway);
    // The callback must not be called before QueueNetworkRequest has returned, hence NextFrame.
    if (FindOfflineResponses() && (!_isOnline || !HasNetworkConnectivityForRequest(*request))) {
        co_await NextFrame();
        if (TryAnswerOffline(request)) co_return;
    }
    if (_serverOnMaintenance || (OfflineIsError && !HasNetworkConnectivityForRequest(*request))) {
        co_await NextFrame();
        request->OnComplete(Response::Failure(Errors::General::NetworkingError));
        co_return;
    }

    ApiRequestTracker tracker(request->Endpoint);
    // Client actions need no slot. The requests that wait for them may have taken all slots.
    std::optional<PriorityConcurrencyLimiter::Slot> slot;
    if (request->Endpoint != Api::SendClientActions.Path) {
        slot.emplace(co_await _limiter.Enter(UrgencyOf(request->Priority)));
    }
    tracker.EndPhase("wait");

    auto serializer = _serializer.Get();
    if (auto batch = request.As<BatchedNetworkRequest>()) batch->RemoveCancelled(*serializer);
    if (request->IsCancelled()) co_return;
    const Sender sender{_device->ToQueryString(), SessionToken, serializer->MimeType(), GuestId};
    auto http = co_await Worker([request, sender] { return MakeSignedRequest(*request, sender); });
    NetworkRequestStarted.RaiseGuarded("NetworkRequestStarted", request);
    tracker.EndPhase("start");

    std::optional<Engine::HttpResponse> answer;
    co_await SendUntilAnswered(request, std::move(http), &tracker, &answer);
    if (answer) co_await DeliverAnswer(request, std::move(*answer), sender.SessionToken, &tracker);
}

// Sets `answer` when the server answers. If it stays empty, the request has ended without the server.
Routine NetworkService::SendUntilAnswered(Ref<NetworkRequest> request, Engine::HttpRequest http,
    ApiRequestTracker* tracker, std::optional<Engine::HttpResponse>* answer) {
    bool hasReconnected = false;
    for (int failures = 0, timeouts = 0;; ++failures) {
        while (!AlwaysOnline && !OfflineIsError && !HasNetworkConnectivityForRequest(*request)) {
            SetOnline(false, "NoConnectionBeforeRequest");
            if (TryAnswerOffline(request, tracker)) co_return;
            if (ForceOffline) {
                co_await Until([this] { return !ForceOffline; });
            } else {
                co_await Reconnect();
                hasReconnected = true;
            }
        }
        if (IsReadRequest(*request) && !AreClientActionsSent()) {
            co_await Until(&AreClientActionsSent, std::max(4.0, NetworkTimeoutSeconds));
            if (!AreClientActionsSent() && TryAnswerOffline(request, tracker, "client_action_timeout")) {
                co_return;
            }
        }
        if (request->IsCancelled()) {
            // The server is back, but there may be no other request that notices it.
            if (hasReconnected) SetOnline(true);
            co_return;
        }
        request->SetStatus(NetworkRequestStatus::WebRequestSent);
        Engine::HttpRequest attempt = http;
        attempt.url.insert(0, BaseUrl);  // the server's address may have changed since the last attempt
        auto call = Engine::Http::Send(std::move(attempt));
        const bool hasTimedOut = co_await TimeOutYieldInstruction(call, NetworkTimeoutSeconds, _slowNetwork);
        auto result = hasTimedOut
            ? Engine::HttpResponse{.error = Engine::HttpError::Connection, .message = "timed out"}
            : call.Result();

        const bool isLost =
            result.error == Engine::HttpError::Connection || result.error == Engine::HttpError::Data;
        const bool isBusy = result.status == 503 || result.status == 429;
        if (!isLost && !isBusy) {
            *answer = std::move(result);
            co_return;
        }
        if (hasTimedOut) ++timeouts;
        const bool isLastAttempt = AlwaysOnline && (!hasTimedOut || timeouts >= MaxTimeouts);
        if (isLost && (OfflineIsError || isLastAttempt)) co_return GiveUp(request, tracker, hasTimedOut);

        Log::Warn(Concat(
            "Request to ", RouteWithoutSecrets(request->Endpoint), " will be sent again: ", result.message));
        NetworkRequestRetried.RaiseGuarded("NetworkRequestRetried");
        const bool countsAsOffline = isLost || (result.status == 503 && Treat503AsOffline);
        if (countsAsOffline && !AlwaysOnline) {
            SetOnline(false, isLost ? "LostConnectionWhileConnecting" : "NoConnectionServiceUnavailable");
            if (TryAnswerOffline(request, tracker, "lost_connection_offline_response")) co_return;
            co_await Reconnect();
            hasReconnected = true;
            // If the request fails again although the server is back, it waits before the next attempt.
            if (failures == 0) continue;
        }
        co_await RealSeconds(BackOffSeconds(failures));
    }
}

void NetworkService::GiveUp(
    const Ref<NetworkRequest>& request, ApiRequestTracker* tracker, bool hasTimedOut) {
    SetOnline(false, hasTimedOut ? "Timeout" : "LostConnectionWhileConnecting");
    const char* reason = hasTimedOut ? "timed_out_offline_response" : "network_error_offline_response";
    if (TryAnswerOffline(request, tracker, reason)) return;
    tracker->End(0);
    using namespace Errors::General;
    request->OnComplete(
        Response::Failure(hasTimedOut ? Ref<Error>(NetworkRequestTimedOut) : Ref<Error>(NetworkingError)));
}

// ---- 4. The answer is read and passed to the callback. ----

namespace {

Ref<Error> ErrorOf(int status) {
    if (status == MaintenanceResponseCode) return Errors::General::Maintenance;
    if (status >= 500) return Errors::General::InternalServerError;
    if (status == 403) return Errors::General::Unauthorized;
    return nullptr;  // for other statuses, the body tells what is wrong
}

template <class R>
Ref<R> TryRead(const HttpReply& reply, ISerializer& serializer) {
    try {
        return serializer.Deserialize<R>(*reply.Body);
    } catch (const std::exception&) {
        return nullptr;
    }
}

Text MaintenanceMessage(const HttpReply& reply, ISerializer& serializer) {
    auto answer = TryRead<Response>(reply, serializer);
    return answer && answer->Error ? answer->Error->Message : Errors::General::Maintenance.Message;
}

// Returns null if the server has refused the request for another reason than a ban.
Ref<BannedEvent> ReadBan(const HttpReply& reply, ISerializer& serializer) {
    auto answer = TryRead<ResponseOf<UnauthorizedResponse>>(reply, serializer);
    if (!answer || !answer->Data || answer->Data->Type == UnauthorizedRequestType::Generic) return nullptr;
    auto ban = Make<BannedEvent>();
    ban->BanType = answer->Data->Type;
    ban->BannedUntilUtc = answer->Data->ExpiresOn;
    return ban;
}

Ref<Error> ErrorOf(const BannedEvent& ban) {
    using namespace Errors::Sessions;
    if (ban.BanType == UnauthorizedRequestType::UserIsBanned) {
        return ban.BannedUntilUtc ? UserIsTemporarilyBannedFromGame : UserIsPermanentlyBannedFromGame;
    }
    return ban.BannedUntilUtc ? DeviceIsTemporarilyBannedFromGame : DeviceIsPermanentlyBannedFromGame;
}

}

// Every answer also tells something apart from its content: the state and the time of the server, the account
// of a guest, and the state of the player's purse.
void NetworkService::UpdateServerState(const Engine::HttpResponse& answer, const HttpReply& reply) {
    const bool onMaintenance = answer.status == MaintenanceResponseCode;
    SetOnMaintenance(onMaintenance, onMaintenance ? MaintenanceMessage(reply, *_serializer.Get()) : nullptr);
    SetOnline(true);
    if (auto date = DateTime::Parse(answer.Header("date"))) _serverTime = ServerDateTime(*date);
    if (auto token = answer.Header("x-kindrel-sessiontoken"); !token.empty()) {
        GuestReceived.RaiseGuarded(
            "GuestReceived", ParseNumber<int>(answer.Header("x-kindrel-guestuserid")).value_or(0), token);
    }
    if (auto state = ParseNumber<int64_t>(answer.Header("x-kindrel-purse"))) {
        DomainEvents::Raise(PurseStateReceivedEvent{*state});
    }
}

Routine NetworkService::DeliverAnswer(
    Ref<NetworkRequest> request, Engine::HttpResponse answer, Text sessionToken, ApiRequestTracker* tracker) {
    auto serializer = _serializer.Get();
    HttpReply reply{
        answer.status, answer.Header("content-type"), std::move(answer.body), ErrorOf(answer.status)};
    UpdateServerState(answer, reply);
    NetworkRequestFinished.RaiseGuarded(
        "NetworkRequestFinished", {request->Id, reply.Status, reply.Body->size()});
    const bool onMaintenance = reply.Status == MaintenanceResponseCode;
    if (onMaintenance && TryAnswerOffline(request, tracker, "network_error_offline_response")) co_return;
    tracker->End(reply.Status);

    const bool mayBeBan = reply.Status == 403 && !sessionToken.Empty();
    if (auto ban = mayBeBan ? ReadBan(reply, *serializer) : nullptr) {
        DomainEvents::Raise(*ban);
        request->OnComplete(Response::Failure(ErrorOf(*ban)));
        co_return;
    }
    const double arrivalTime = Frame::RealNow();
    auto response = co_await Worker(
        [request, serializer, reply = std::move(reply)] { return request->ReadReply(reply, *serializer); });
    NetworkRequestFinishedProcessing.RaiseGuarded(
        "NetworkRequestFinishedProcessing", request->Id, response, Frame::RealNow() - arrivalTime);
    if (Errors::Sessions::SessionTokenInvalid.Is(response->Error) && sessionToken == SessionToken) {
        DomainEvents::Raise(SessionRefusedEvent{});
    }
    if (auto offline = FindOfflineResponses(); offline && response->IsSuccess) {
        offline->DecorateCompletedResponse(*request, *response);
    }
    request->OnComplete(response);  // may destroy this service, so nothing may follow
}

// A request of low priority may wait for hours until it is sent together with another one.
bool NetworkService::IsIdle() const {
    return std::ranges::none_of(_unansweredRequests, [](auto& request) {
        const bool waitsForOthers = request && request->Priority == NetworkRequestPriority::Low &&
            request->Status() == NetworkRequestStatus::Deferred;
        return request && !waitsForOthers && !request->HasEnded();
    });
}

// ---- Dropping requests ----

bool NetworkService::ForceStopNetworkRequest(NetworkRequest& request) {
    if (!request.WaitsToBeSent()) return false;
    request.DropCallback();
    request.SetStatus(NetworkRequestStatus::Cancelled);
    return true;
}

void NetworkService::Reset() {
    for (auto& request : std::exchange(_unansweredRequests, {})) {
        if (request) request->DropCallback();
    }
    _deferredRequests.clear();
    _routines.StopAll();
    // The routine that waited for the end of the maintenance has been stopped.
    _serverOnMaintenance = false;
}

}
