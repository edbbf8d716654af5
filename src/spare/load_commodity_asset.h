// Loads the asset of a commodity.
#pragma once
#include "framework/assets/api/load_asset_task.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"

namespace Lexaro {

// An empty id skips the service lookup. For an empty or unknown id the error is logged, `fail`
// runs before this function returns, and the caller gets a default Connection. Otherwise
// LoadAssetTask takes over both callbacks, and its connection is what the caller gets.
template <class A>
Connection LoadCommodityAssetTask(const Text& commodityId, Function<void(const Ref<A>&)> success,
    Function<void()> fail, const Text& context) {
    auto commodity =
        commodityId.Empty() ? nullptr : Service<IHarbixCommodityService>()->GetCommodity(commodityId);
    if (commodity) {
        return LoadAssetTask<A>(
            {commodity->AssetName(), commodity->AssetBundle()}, std::move(success), std::move(fail), context);
    }
    const char* reason = commodityId.Empty() ? "AssetTask : Error - commodityId is null"
                                             : "AssetTask : Error - Commodity not found";
    Log::Error(reason, {{"commodity_id", commodityId}});
    fail();
    return Connection();
}

}
