// Loads assets from their archives. If the server offers a newer archive, it is downloaded first.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/assets/asset_bundle_cache.h"
#include "framework/assets/asset_variants.h"
#include "framework/assets/sprite_texture_cache.h"

namespace Harbix {

// Callbacks may run before the method that takes them returns, so a caller must have its state
// ready before the call. The returned connection can stop a download that is still under way.
class AssetService : public BaseService, public IAssetService {
public:
    Connection CreateGameObjectAsync(
        const AssetConfig& config, Function<void(Node*)> done, Node* parent, const Text& context) override;
    void LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) override;
    void UnloadScene(const AssetConfig& config) override;
    Connection CheckIfAssetExistsInBundle(
        const AssetConfig& config, Function<void(bool)> done, const Text& context) override;

    Connection LoadAssetBundleList(
        const std::vector<Text>& names, Function<void(bool)> done, const Text& context) override;
    // Archives and network pictures share the names of contexts, so both caches are told.
    void UnloadAssetBundleCacheContext(const Text& context) override {
        _bundles.UnloadContext(context);
        _textures.UnloadContext(context);
    }
    void UnloadAll() override;
    // This only renews the list and opens no archive.
    void RefreshManifest(Answer<> done, NetworkRequestPriority priority) override {
        _manifest->LoadConfigFromServer(std::move(done), priority);
    }

    Connection LoadTextureFromUrl(const Lexaro::CompressedImageDto& image,
        Function<void(const Ref<Texture>&)> done, const Text& context, const Text& cacheName) override;
    // Unlike UnloadAssetBundleCacheContext, this keeps the archives of the context.
    void UnloadSpriteTextureCacheContext(const Text& context) override { _textures.UnloadContext(context); }

    // ---- For developers ----

    void LogTextureMemory() const { _textures.LogMemory(); }
    void LogArchives() const { _bundles.Log(); }
    const AssetBundleCache& Bundles() const { return _bundles; }
    const SpriteTextureCache& Textures() const { return _textures; }

protected:
    void Init() override;
    // `type` is captured by reference and must outlive the download, while `config` and `context`
    // are copied.
    Connection Load(const AssetConfig& config, const AssetType& type, Function<void(const Ref<Asset>&)> done,
        const Text& context) override;

private:
    Text VariantOf(const Text& name) const;
    // `to` may already hold names. These are skipped together with their dependencies.
    void AddWithDependencies(const Text& name, std::vector<Text>& to) const;
    Routine Download(std::vector<Text> names, Function<void()> then);
    // Expects the archives to be downloaded already. Exceptions are logged here and don't reach
    // the caller.
    Ref<Asset> Find(const AssetConfig& config, const AssetType& type, const Text& context);
    Ref<Asset> FindInAtlas(const AssetConfig& config, const Text& context);
    void SetTextureCacheUse(bool use);

    AssetBundleCache _bundles;
    SpriteTextureCache _textures;
    Service<AssetBundleConfigManager> _manifest;
    Service<AssetVariantService> _variants;
    Service<SpriteAtlasService> _atlases;
    // Declared last and therefore destroyed first, while the caches that its routines use still
    // exist.
    Routines _routines;
};

}
