// One asset, with a callback for each outcome. Neither is called once the connection has gone.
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
        return fail(), Connection();
    }
    return Service<IAssetService>()->LoadAsset<A>(
        config,
        [success = std::move(success), fail = std::move(fail)](
            const Ref<A>& asset) { asset ? success(asset) : fail(); },
        context);
}

}
