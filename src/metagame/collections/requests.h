// A request that a routine waits for:
//
//   auto answer = co_await SendRequest(Api::GetMasterDraw());
//   if (LogIfFailed(answer, "Master Coins Gacha response error")) co_return;
#pragma once
#include "base/awaited.h"
#include "metagame/api/records/collection_routes.h"
#include "platform/foundation/log.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

template <class R>
Awaited<Ref<ResponseOf<R>>> SendRequest(TypedRequest<R> request) {
    Awaited<Ref<ResponseOf<R>>> answer;
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), answer.Callback());
    return answer;
}

// In seconds. A popup that waits for an answer gives up after this time and tells the player. The answer may
// still come later.
constexpr double RequestWaitSeconds = 10;

// Requests of a service, each with a name. A request continues when the popup that waits for it has given up.
// If the player then asks again, the popup waits for the same request, and no second one is sent.
template <class T>
class SharedRequests {
public:
    // Calls `start` with an Answer, unless the request of this name is still running.
    Awaited<T> JoinOrStart(const Text& name, auto start) {
        auto& request = _requestsByName[name];
        if (!request || request->Ready()) {
            const Awaited<T>& answer = request.emplace();
            start(Answer<T>(answer.Callback()));
        }
        return *request;
    }

private:
    std::map<Text, std::optional<Awaited<T>>> _requestsByName;
};

// Returns true and logs an error if the request has failed or has returned no data.
template <class R>
bool LogIfFailed(const Ref<ResponseOf<R>>& answer, const char* message) {
    if (answer->IsSuccess && answer->Data) return false;
    Log::Error(message, {{"error_code", answer->Error ? answer->Error->ErrorCode : 0}});
    return true;
}

}
