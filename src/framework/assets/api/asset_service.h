// Loads content that isn't compiled into the program: sprites, templates, data, whole scenes.
//
//   _load = _assets->LoadAsset<Sprite>(*config, [this](const Ref<Sprite>& sprite) { Show(sprite); });
//
// If an asset can't be loaded, the callback gets null, and the log says why. The callback may come before
// the call returns. It doesn't come any more when the returned Connection is destroyed. So a member that
// takes the Connection of the next load cancels the one before.
//
// Assets belong to the context of the screen or service that has loaded them. They are unloaded together
// when the player leaves the screen.
#pragma once
#include "engine/asset.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/asset_context.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Engine {
class Scene;
class Texture;
}
namespace Lexaro {
struct CompressedImageDto;
}

namespace Harbix {

// Raised during a start when the texts and the first archives have been loaded.
struct InitialAssetsLoadedEvent : SingletonEvent<InitialAssetsLoadedEvent> {};
// Raised when all archives have been unloaded. What was made from their assets may be out of date.
struct AssetBundlesUnloadedEvent : SingletonEvent<AssetBundlesUnloadedEvent> {};

class IAssetService : public virtual IBaseService {
public:
    template <std::derived_from<Asset> A>
    Connection LoadAsset(const AssetConfig& config, Function<void(const Ref<A>&)> done,
        const Text& context = AssetContext::OTHER) {
        return Load(
            config, Archive::TypeOf(typeid(A)),
            [done = std::move(done)](const Ref<Asset>& asset) { done(asset.As<A>()); }, context);
    }
    // Makes the tree of a template in `parent`. The root gets the asset's name.
    virtual Connection CreateGameObjectAsync(const AssetConfig& config, Function<void(Node*)> done,
        Node* parent, const Text& context = AssetContext::OTHER) = 0;
    // Loads a scene, and keeps the others.
    virtual void LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) = 0;
    virtual void UnloadScene(const AssetConfig& config) = 0;

    virtual Connection CheckIfAssetExistsInBundle(
        const AssetConfig& config, Function<void(bool)> done, const Text& context = AssetContext::OTHER) = 0;

    // Loads whole archives and what they depend on ahead of time. `done` gets false if one is missing.
    virtual Connection LoadAssetBundleList(const std::vector<Text>& names, Function<void(bool)> done,
        const Text& context = AssetContext::OTHER) = 0;
    virtual void UnloadAssetBundleCacheContext(const Text& context) = 0;
    virtual void UnloadAll() = 0;
    // Asks the server for newer archives.
    virtual void RefreshManifest(Answer<> done, NetworkRequestPriority priority) = 0;

    // Loads a picture from the network. It is kept on this device for a week, by its URL or `cacheName`.
    virtual Connection LoadTextureFromUrl(const Lexaro::CompressedImageDto& image,
        Function<void(const Ref<Texture>&)> done, const Text& context = AssetContext::OTHER,
        const Text& cacheName = nullptr) = 0;
    virtual void UnloadSpriteTextureCacheContext(const Text& context) = 0;

protected:
    virtual Connection Load(const AssetConfig& config, const AssetType& type,
        Function<void(const Ref<Asset>&)> done, const Text& context) = 0;
};

}
