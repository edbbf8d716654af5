#include "framework/assets/asset_service.h"

#include "base/unicode.h"
#include "engine/parts.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Harbix {

void AssetConfig::Describe(PartFields& f) {
    f.Field("assetName", &AssetConfig::assetName);
    f.Field("assetBundleName", &AssetConfig::assetBundleName);
}

Ref<Asset> AssetService::Find(const AssetConfig& config, const AssetType& type, const Text& context) {
    auto report = Log().WithDimension("type", type.name).WithDimension("config", config.ToString()).WithDimension("context", context);
    try {
        if (auto archive = Archive::Named(ToLower(config.assetBundleName))) {
            _held[context].insert(archive);
            if (auto asset = archive->Load(type, config.assetName)) return asset;
        }
        report.Warn("Could not load asset. Please, check the AssetConfig...");
    } catch (const Exception& e) {
        report.Error(e);
    }
    return {};
}

Connection AssetService::Load(const AssetConfig& config, const AssetType& type, Function<void(const Ref<Asset>&)> done, const Text& context) {
    done(Find(config, type, context));
    return {};
}

Connection AssetService::CreateGameObjectAsync(const AssetConfig& config, Function<void(Node*)> done, Node* parent, const Text& context) {
    return LoadAsset<Template>(config, [=, name = config.assetName, parent = Weak<Node>(parent), done = std::move(done)](auto& from) {
        if (!from || !parent) return done(nullptr);
        Node& made = from->Instantiate(parent.Get());
        made.name = name;
        done(&made);
    }, context);
}

void AssetService::LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) {
    auto folder = config.assetBundleName.View().substr(0, config.assetBundleName.View().rfind('.'));
    Scene::LoadAdditive(Concat(ToLower(folder), '/', config.assetName), std::move(done));
}

void AssetService::UnloadScene(const AssetConfig& config) {
    if (auto* scene = Scene::Named(config.assetName)) Scene::Unload(*scene);
}

void AssetService::UnloadAssetBundleCacheContext(const Text& context) {
    if (_held.erase(context)) Assets::UnloadUnused();
}

}
