// A request that a routine waits for:
//
//   auto answer = co_await Ask(Api::GetMasterDraw());
//   if (Failed(answer, "Master Coins Gacha response error")) co_return;
#pragma once
#include "base/awaited.h"
#include "metagame/api/records/collection_routes.h"
#include "platform/foundation/log.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

template <class R>
Awaited<Ref<ResponseOf<R>>> Ask(TypedRequest<R> request) {
    Awaited<Ref<ResponseOf<R>>> answer;
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), answer.Taker());
    return answer;
}

// For somebody who sits before it: after this time, seconds, he is told that it has failed. It may come all the same.
constexpr double Patience = 10;

// What a service does for pages that wait with Patience, each by its name: it goes on when they have given up, and who asks
// again meanwhile waits for the same, not for a second one.
template <class T>
class Errands {
public:
    Awaited<T> Run(const Text& name, auto begin) {  // called with the taker of its answer
        auto& known = _begun[name];
        if (!known || known->Ready()) begin(Answer<T>(known.emplace().Taker()));
        return *known;
    }

private:
    std::map<Text, std::optional<Awaited<T>>> _begun;
};

// Also when it has brought nothing.
template <class R>
bool Failed(const Ref<ResponseOf<R>>& answer, const char* logged) {
    if (answer->IsSuccess && answer->Data) return false;
    Log::Error(logged, {{"error_code", answer->Error ? answer->Error->ErrorCode : 0}});
    return true;
}

}
