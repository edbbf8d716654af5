// The archives that came with the program.
#pragma once
#include "framework/assets/api/asset_service.h"

namespace Harbix {

class AssetService : public BaseService, public IAssetService {
public:
    Connection CreateGameObjectAsync(const AssetConfig& config, Function<void(Node*)> done, Node* parent, const Text& context) override;
    void LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) override;
    void UnloadScene(const AssetConfig& config) override;
    void UnloadAssetBundleCacheContext(const Text& context) override;

protected:
    Connection Load(const AssetConfig& config, const AssetType& type, Function<void(const Ref<Asset>&)> done, const Text& context) override;

private:
    Ref<Asset> Find(const AssetConfig& config, const AssetType& type, const Text& context);

    std::map<Text, std::set<Ref<Archive>>> _held;  // by context
};

}
