/*
 * Wraps each call in a network request: the arguments move into a request record, the route is
 * made from it, and the callback goes along to receive the answer. Nothing is checked or kept
 * here, so a refusal reaches the caller only through the callback.
 */
#include "spare/home_turf.h"

#include "metagame/api/records/home_turf_routes.h"

namespace Lexaro {

void HomeTurf::GetCharms(CallbackFor<CharmsManifestResponse> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(Api::GetHomeTurfCharms(), std::move(callback));
}

// Both lists travel in one request, and either may be empty.
void HomeTurf::Equip(
    std::vector<Text> equipKeys, std::vector<Text> unequipKeys, CallbackFor<std::vector<Text>> callback) {
    auto request = Make<HomeTurfEquipRequest>();
    request->EquipCommodityKeys = std::move(equipKeys);
    request->UnequipCommodityKeys = std::move(unequipKeys);
    Service<INetworkRequestService>()->SendNetworkRequest(Api::EquipHomeTurf(request), std::move(callback));
}

void HomeTurf::Consume(OrderedMap<Text, int64_t> items, CallbackFor<std::vector<Text>> callback) {
    auto request = Make<HomeTurfConsumeRequest>();
    request->ConsumeItems = std::move(items);
    Service<INetworkRequestService>()->SendNetworkRequest(Api::ConsumeHomeTurf(request), std::move(callback));
}

}
