// The life of a request, from the feature that asks to its callback, top to bottom.
#include "platform/network/network_service.h"

#include "base/numbers.h"
#include "platform/foundation/api/records/client_action_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/random.h"
#include "platform/foundation/tellable_route.h"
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

constexpr int MaintenanceResponseCode = 569;  // the server's own

Ref<Error> SerializationFailure(const std::exception& failure) {
    using Errors::General::SerializationError;
    return Make<Error>(SerializationError.ErrorCode, failure.what(), SerializationError.StatusCode);
}

// ---- Without a server, where that is switched on ----

Ref<OfflineResponses> Offline() {
    return CommonServiceFactory::GetServiceIfExists<OfflineResponses>();
}

// True: it is answered, and nothing comes after it.
bool AnswerOffline(
    const Ref<NetworkRequest>& request, ApiRequestTracker* tracker = nullptr, const char* reason = "none") {
    if (request->IsWithdrawn()) return true;
    auto offline = Offline();
    auto answer = offline ? offline->GetResponse(*request) : nullptr;
    if (!answer) return false;
    if (tracker) tracker->End(0, reason);
    request->OnComplete(answer);
    return true;
}

// What is read shows what the player has done, so the server hears of that first.
bool Reads(const NetworkRequest& request) {
    return request.HttpMethod == HttpMethod::Get || request.Endpoint.View().starts_with('$');
}
bool IsServerInformed() {
    auto log = CommonServiceFactory::GetServiceIfExists<ClientActionLog>();
    return !log || !log->HasPendingClientActionsToSend();
}

}

// ---- 1. It waits for company. What is sent is what was asked: the record may change from now on. ----

void NetworkService::QueueNetworkRequest(Ref<NetworkRequest> request) {
    std::erase_if(_unanswered, [](auto& other) { return !other; });
    _unanswered.push_back(request);
    try {
        request->SerializeRequest(*_serializer.Get());
    } catch (const std::exception& failure) {
        MainThread::Post([request, error = SerializationFailure(failure)] {
            request->OnComplete(Response::Failure(error));
        });
        return;
    }
    if (request->Priority == NetworkRequestPriority::Alone) return EnqueueNetworkRequest(std::move(request));
    request->Reach(NetworkRequestStatus::Deferred);
    bool hurries = request->Priority != NetworkRequestPriority::Low;
    _deferred.push_back(std::move(request));
    if (_deferred.size() >= MaxNumberOfRequestsPerBatch) {
        Flush();
    } else if (hurries && !_flushing.Running()) {
        _flushing = _routines.Start(FlushAtEndOfFrame());
    }
}

Routine NetworkService::FlushAtEndOfFrame() {
    co_await EndOfFrame();
    _flushing = {};  // what is asked meanwhile needs a flush of its own
    Flush();
}

// ---- 2. It leaves, in a batch or by itself. ----

void NetworkService::Flush() {
    std::vector<Ref<NetworkRequest>> together, alone;
    const auto offline = Offline();
    for (auto& request : std::exchange(_deferred, {})) {
        if (request->IsWithdrawn()) continue;
        const bool mayBeAnsweredHere = offline && offline->IsProviderInstalled(*request);
        const bool batched = AllowNetworkRequestBatching &&
            request->Priority != NetworkRequestPriority::Background && !IsObfuscated(*request) &&
            !mayBeAnsweredHere;
        (batched ? together : alone).push_back(std::move(request));
    }
    if (together.size() > 1) {
        try {
            auto batch = Make<BatchedNetworkRequest>(together);
            batch->SerializeRequest(*_serializer.Get());
            together = {batch};
        } catch (const std::exception& failure) {
            Log::Error(failure);  // they go one by one
        }
    }
    for (auto& request : together) EnqueueNetworkRequest(std::move(request));
    for (auto& request : alone) EnqueueNetworkRequest(std::move(request));
}

void NetworkService::EnqueueNetworkRequest(Ref<NetworkRequest> request) {
    NetworkRequestQueued.RaiseGuarded("NetworkRequestQueued", request);
    _routines.Start(DoNetworkRequest(std::move(request)));
}

// ---- 3. It is sent until the server answers. ----

namespace {

int Urgency(NetworkRequestPriority priority) {
    return priority == NetworkRequestPriority::Background ? 2
        : priority == NetworkRequestPriority::Low         ? 1
                                                          : 0;
}

// Longer with each failure in a row, and never the same for two clients, or all would come back at once.
double BackOff(int failures) {
    return std::min(3.0, ThreadSafeRandom::Random().NextDouble() + std::ldexp(0.01, failures));
}

}

Routine NetworkService::DoNetworkRequest(Ref<NetworkRequest> request) {
    request->Reach(NetworkRequestStatus::Underway);
    if (Offline() && (!_isOnline || !HasNetworkConnectivityForRequest(*request))) {
        co_await NextFrame();
        if (AnswerOffline(request)) co_return;
    }
    if (_serverOnMaintenance || (OfflineIsError && !HasNetworkConnectivityForRequest(*request))) {
        co_await NextFrame();
        request->OnComplete(Response::Failure(Errors::General::NetworkingError));
        co_return;
    }

    ApiRequestTracker tracker(request->Endpoint);
    // none for what others wait for, who may have taken them all
    std::optional<PriorityConcurrencyLimiter::Slot> slot;
    if (request->Endpoint != Api::SendClientActions.Path) {
        slot.emplace(co_await _limiter.Enter(Urgency(request->Priority)));
    }
    tracker.EndPhase("wait");

    auto serializer = _serializer.Get();
    if (auto batch = request.As<BatchedNetworkRequest>()) batch->DropCancelled(*serializer);
    if (request->IsWithdrawn()) co_return;
    const Sender sender{_device->ToQueryString(), SessionToken, serializer->MimeType(), GuestId};
    auto http = co_await Worker([request, sender] { return SignedRequest(*request, sender); });
    NetworkRequestStarted.RaiseGuarded("NetworkRequestStarted", request);
    tracker.EndPhase("start");

    std::optional<Engine::HttpResponse> answer;
    co_await SendUntilAnswered(request, std::move(http), &tracker, &answer);
    if (answer) co_await HandOver(request, std::move(*answer), sender.SessionToken, &tracker);
}

// No answer: the request is over without the server.
Routine NetworkService::SendUntilAnswered(Ref<NetworkRequest> request, Engine::HttpRequest http,
    ApiRequestTracker* tracker, std::optional<Engine::HttpResponse>* answer) {
    bool wasLost = false;
    for (int failures = 0, silences = 0;; ++failures) {
        while (!AlwaysOnline && !OfflineIsError && !HasNetworkConnectivityForRequest(*request)) {
            SetOnline(false, "NoConnectionBeforeRequest");
            if (AnswerOffline(request, tracker)) co_return;
            if (ForceOffline) {
                co_await Until([this] { return !ForceOffline; });
            } else {
                co_await Reconnect(), wasLost = true;
            }
        }
        if (Reads(*request) && !IsServerInformed()) {
            co_await Until(&IsServerInformed, std::max(4.0, NetworkTimeoutSeconds));
            if (!IsServerInformed() && AnswerOffline(request, tracker, "client_action_timeout")) co_return;
        }
        if (request->IsWithdrawn()) {
            if (wasLost) SetOnline(true);  // the server is back, and perhaps nobody else asks it
            co_return;
        }
        request->Reach(NetworkRequestStatus::WebRequestSent);
        Engine::HttpRequest attempt = http;
        attempt.url.insert(0, BaseUrl);  // the server may have come back at another address
        auto call = Engine::Http::Send(std::move(attempt));
        bool timedOut = co_await TimeOutYieldInstruction(call, NetworkTimeoutSeconds, _slowNetwork);
        auto result = timedOut
            ? Engine::HttpResponse{.error = Engine::HttpError::Connection, .message = "timed out"}
            : call.Result();

        bool lost = result.error == Engine::HttpError::Connection || result.error == Engine::HttpError::Data;
        bool unavailable = result.status == 503 && Treat503AsOffline;
        bool busy = result.status == 503 || result.status == 429;
        if (!lost && !busy) {
            *answer = std::move(result);
            co_return;
        }
        if (lost && (OfflineIsError || AlwaysOnline) && (!timedOut || OfflineIsError || ++silences > 3)) {
            SetOnline(false, timedOut ? "Timeout" : "LostConnectionWhileConnecting");
            if (AnswerOffline(request, tracker,
                    timedOut ? "timed_out_offline_response" : "network_error_offline_response")) {
                co_return;
            }
            tracker->End(0);
            using namespace Errors::General;
            co_return request->OnComplete(Response::Failure(
                timedOut ? Ref<Error>(NetworkRequestTimedOut) : Ref<Error>(NetworkingError)));
        }

        Log::Warn(
            Concat("Request to ", TellableRoute(request->Endpoint), " will be sent again: ", result.message));
        NetworkRequestRetried.RaiseGuarded("NetworkRequestRetried");
        if ((lost || unavailable) && !AlwaysOnline) {
            SetOnline(false, lost ? "LostConnectionWhileConnecting" : "NoConnectionServiceUnavailable");
            if (AnswerOffline(request, tracker, "lost_connection_offline_response")) co_return;
            co_await Reconnect();
            wasLost = true;
            if (failures == 0) continue;  // later the server is there and this request fails all the same
        }
        co_await RealSeconds(BackOff(failures));
    }
}

// ---- 4. Its answer is read and handed over. ----

namespace {

Ref<Error> ErrorOf(int status) {
    if (status == MaintenanceResponseCode) return Errors::General::Maintenance;
    if (status >= 500) return Errors::General::InternalServerError;
    if (status == 403) return Errors::General::Unauthorized;
    return nullptr;  // others say in the body what is wrong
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

// Null when something else is forbidden.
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

// What every answer tells beside its own matter.
void NetworkService::LearnFrom(const Engine::HttpResponse& answer, const HttpReply& reply) {
    const bool onMaintenance = answer.status == MaintenanceResponseCode;
    SetOnMaintenance(onMaintenance, onMaintenance ? MaintenanceMessage(reply, *_serializer.Get()) : nullptr);
    SetOnline(true);
    if (auto date = DateTime::Parse(answer.Header("date"))) _serverTime = ServerDateTime(*date);
    if (auto token = answer.Header("x-kindrel-sessiontoken"); !token.empty()) {
        GuestReceived.RaiseGuarded(
            "GuestReceived", ParseNumber<int>(answer.Header("x-kindrel-guestuserid")).value_or(0), token);
    }
    if (auto state = ParseNumber<int64_t>(answer.Header("x-kindrel-purse"))) {
        DomainEvents::Raise(PurseNamedEvent{*state});
    }
}

Routine NetworkService::HandOver(
    Ref<NetworkRequest> request, Engine::HttpResponse answer, Text sessionToken, ApiRequestTracker* tracker) {
    auto serializer = _serializer.Get();
    HttpReply reply{
        answer.status, answer.Header("content-type"), std::move(answer.body), ErrorOf(answer.status)};
    LearnFrom(answer, reply);
    NetworkRequestFinished.RaiseGuarded(
        "NetworkRequestFinished", {request->Id, reply.Status, reply.Body->size()});
    if (reply.Status == MaintenanceResponseCode &&
        AnswerOffline(request, tracker, "network_error_offline_response")) {
        co_return;
    }
    tracker->End(reply.Status);

    if (auto ban = reply.Status == 403 && !sessionToken.Empty() ? ReadBan(reply, *serializer) : nullptr) {
        DomainEvents::Raise(*ban);
        request->OnComplete(Response::Failure(ErrorOf(*ban)));
        co_return;
    }
    const double arrived = Frame::RealNow();
    auto response = co_await Worker(
        [request, serializer, reply = std::move(reply)] { return request->ReadReply(reply, *serializer); });
    NetworkRequestFinishedProcessing.RaiseGuarded(
        "NetworkRequestFinishedProcessing", request->Id, response, Frame::RealNow() - arrived);
    if (Errors::Sessions::SessionTokenInvalid.Is(response->Error) && sessionToken == SessionToken) {
        DomainEvents::Raise(SessionRefusedEvent{});
    }
    if (auto offline = Offline(); offline && response->IsSuccess) {
        offline->DecorateCompletedResponse(*request, *response);
    }
    request->OnComplete(response);  // may end this service: nothing comes after it
}

// What waits for company may do so for hours, and leaves with whatever is asked next.
bool NetworkService::IsIdle() const {
    return std::ranges::none_of(_unanswered, [](auto& request) {
        const bool awaitsCompany = request && request->Priority == NetworkRequestPriority::Low &&
            request->Status() == NetworkRequestStatus::Deferred;
        return request && !awaitsCompany && request->Status() < NetworkRequestStatus::Cancelled;
    });
}

// ---- Or it is dropped. ----

bool NetworkService::ForceStopNetworkRequest(NetworkRequest& request) {
    if (request.Status() >= NetworkRequestStatus::WebRequestSent) return false;
    request.Forget();
    request.Reach(NetworkRequestStatus::Cancelled);
    return true;
}

void NetworkService::Reset() {
    for (auto& request : std::exchange(_unanswered, {})) {
        if (request) request->Forget();
    }
    _deferred.clear();
    _routines.StopAll();
    _serverOnMaintenance = false;  // nobody asks any more whether it is over
}

}
