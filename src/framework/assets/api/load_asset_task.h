// Loads one asset and calls `success` with it, or `fail` if it can't be loaded. If the returned Connection
// is destroyed first, neither is called.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

template <class A>
Connection LoadAssetTask(const AssetConfig& config, Function<void(const Ref<A>&)> success,
    Function<void()> fail, const Text& context) {
    if (!config.IsValid()) {
        Log::Error("AssetTask : Argument Error",
            {{"asset_bundle", config.assetBundleName}, {"asset_name", config.assetName}});
        fail();
        return Connection();
    }
    return Service<IAssetService>()->LoadAsset<A>(
        config,
        [success = std::move(success), fail = std::move(fail)](const Ref<A>& asset) {
            if (asset) {
                success(asset);
            } else {
                fail();
            }
        },
        context);
}

}
