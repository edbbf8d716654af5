// A request that a routine waits for:
//
//   auto answer = co_await Ask<MasterGachaDto>(NetworkRequestConfig::Get("cards-gacha/master/manifest"));
//   if (Failed(answer, "Master Coins Gacha response error")) co_return;
#pragma once
#include "base/awaited.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/log.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

template <class R = InventoryTransactionResponse>
Awaited<Ref<ResponseOf<R>>> Ask(NetworkRequestConfig config) {
    Awaited<Ref<ResponseOf<R>>> answer;
    Service<INetworkRequestService>()->SendNetworkRequest<R>(std::move(config), answer.Taker());
    return answer;
}

// Also when it has brought nothing.
template <class R>
bool Failed(const Ref<ResponseOf<R>>& answer, const char* logged) {
    if (answer->IsSuccess && answer->Data) return false;
    Log::Error(logged, {{"error_code", answer->Error ? answer->Error->ErrorCode : 0}});
    return true;
}

}
