// Whatever content is not compiled in: sprites, templates, data, whole scenes.
//
//   _load = _assets->LoadAsset<Sprite>(*config, [this](const Ref<Sprite>& sprite) { Show(sprite); });
//
// An asset that can't be had is null, and the log says why. The answer may come within the call. Who asked stops waiting
// when the connection goes: a member that takes in the next load forgets the one before.
//
// What a screen or a service loads belongs to its context; that is let go as a whole when the screen is left.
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

// during a start: texts and first archives are there
struct InitialAssetsLoadedEvent : SingletonEvent<InitialAssetsLoadedEvent> {};
// all of them: what was made from them may be out of date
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
    // A template's tree, made in the parent and named like the asset.
    virtual Connection CreateGameObjectAsync(const AssetConfig& config, Function<void(Node*)> done,
        Node* parent, const Text& context = AssetContext::OTHER) = 0;
    // A scene beside those that are there.
    virtual void LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) = 0;
    virtual void UnloadScene(const AssetConfig& config) = 0;

    virtual Connection CheckIfAssetExistsInBundle(
        const AssetConfig& config, Function<void(bool)> done, const Text& context = AssetContext::OTHER) = 0;

    // Whole archives and what they depend on, ahead of their need. False when one is missing.
    virtual Connection LoadAssetBundleList(const std::vector<Text>& names, Function<void(bool)> done,
        const Text& context = AssetContext::OTHER) = 0;
    virtual void UnloadAssetBundleCacheContext(const Text& context) = 0;
    virtual void UnloadAll() = 0;
    // asks the server for newer archives
    virtual void RefreshManifest(Answer<> done, NetworkRequestPriority priority) = 0;

    // A picture from the network, kept on this device for a week under its address, or under `cacheName`.
    virtual Connection LoadTextureFromUrl(const Lexaro::CompressedImageDto& image,
        Function<void(const Ref<Texture>&)> done, const Text& context = AssetContext::OTHER,
        const Text& cacheName = nullptr) = 0;
    virtual void UnloadSpriteTextureCacheContext(const Text& context) = 0;

protected:
    virtual Connection Load(const AssetConfig& config, const AssetType& type,
        Function<void(const Ref<Asset>&)> done, const Text& context) = 0;
};

}
