#include "sdk/analytics/collector_client.h"

#include "base/message_pack.h"
#include "engine/http.h"
#include "sdk/analytics/analytics_settings.h"
#include "sdk/analytics/event_batch.h"
#include "sdk/core/common_config.h"
#include "sdk/core/logger.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"

namespace Corvane {

static constexpr const char* ClientTag = "ZINTERA-ANALYTICS CollectorClient";

// A request to the collector. Post() sends it, if necessary several times, and enters
// the outcome and the answer.
struct CollectorClient::Request {
    std::string path;
    Bytes body;
    RetryPolicy retryPolicy;
    Outcome outcome = Outcome::Failed;
    // A list: whether the request has succeeded, the error, and after /register the token.
    Value answer = {};
};

static RetryPolicy MakeRetryPolicy(float baseSeconds, float maxSeconds, int maxRetries) {
    return {.maxRetries = maxRetries,
        .baseDelay = TimeSpan::FromSeconds(baseSeconds),
        .maxDelay = TimeSpan::FromSeconds(maxSeconds),
        .fastFirst = true};
}

CollectorClient::CollectorClient(Ref<BatchStore> store, Value::Map registration)
    : _store(std::move(store)), _registration(std::move(registration)) {}

Routine CollectorClient::Post(Ref<Request> request) {
    SdkService<ServiceHost> host;
    for (int retry = 0; host->IsReachable(); ++retry) {
        std::string url = Concat(host->Address(), request->path);
        auto answer = co_await Engine::Http::Send({
            .url = url,
            .method = "POST",
            .headers = {{"Accept", "application/x-msgpack"}, {"Content-Type", "application/x-msgpack"},
                {"x-corvane-quellon-auth", CommonConfig::GetConfig().ApiKey.Str()}},
            .body = request->body,
            .timeoutSeconds = 45,
        });
        std::string error = answer.message;
        try {
            request->answer = FromMessagePack(answer.body);
            if (answer.Ok()) {
                request->outcome = Outcome::Accepted;
                co_return;
            }
            error = request->answer.As<Value::List>().at(1).ToText().Str();
        } catch (const std::exception& unreadable) {
            if (answer.Ok()) error = unreadable.what();
        }
        QDLogger::LogWarning(Concat("Error executing POST on url: ", url, " with error: ", error), ClientTag);
        const bool isRefused = answer.status == 400 || answer.status == 413;
        if (isRefused) request->outcome = Outcome::Refused;
        // After status 401, the collector doesn't accept the API key or the token. Another attempt
        // wouldn't help now. But the batch may be fine, so the outcome stays Failed.
        if (isRefused || answer.status == 401 || !request->retryPolicy.ShouldRetry(retry)) co_return;
        co_await RealSeconds(request->retryPolicy.DelayTime(retry).TotalSeconds());
    }
}

void CollectorClient::Register() {
    if (!_registerRoutine.IsRunning()) _registerRoutine = _routines.Start(RequestToken());
}

Routine CollectorClient::RequestToken() {
    using namespace AnalyticsSettings;
    // With maxRetries 0 there is no limit.
    auto request = Make<Request>("/register", ToMessagePack(_registration),
        MakeRetryPolicy(RegisterBaseDelay.Get(), RegisterMaxDelay.Get(), /*maxRetries=*/0));
    co_await Post(request);
    if (request->outcome != Outcome::Accepted) co_return;
    auto& answer = request->answer.As<Value::List>();
    Text token = answer.size() > 2 ? answer[2].ToText() : Text();
    if (!token.Empty()) SdkService<DeviceTokenProvider>()->Set(token);
    Send();
}

void CollectorClient::Send() {
    if (!_sendRoutine.IsRunning()) _sendRoutine = _routines.Start(SendBatches());
}

Routine CollectorClient::SendBatches() {
    using namespace AnalyticsSettings;
    Text token = SdkService<DeviceTokenProvider>()->Get();
    // RequestToken() calls Send() again when there is a token.
    if (token.Empty()) co_return;
    while (auto id = _store->OldestId()) {
        Bytes batch = EventBatch::WithToken(_store->Get(*id), token);
        // A batch that can't be read is empty here. It is deleted without being sent.
        if (!batch.empty()) {
            auto request = Make<Request>("/event", batch,
                MakeRetryPolicy(SendBaseDelay.Get(), SendMaxDelay.Get(), SendMaxRetries.Get()));
            co_await Post(request);
            if (request->outcome == Outcome::Failed) co_return;
            if (request->outcome == Outcome::Accepted) ++_sentBatchCount;
        }
        _store->Delete(*id);
    }
}

}
