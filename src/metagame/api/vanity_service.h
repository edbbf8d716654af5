// The tiles and frames with which players adorn themselves.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Engine {
class Sprite;
class Template;
}

namespace Lexaro {

struct HarbixCommodityModel;

struct VanityServiceInitializedEvent {};

class ICharmsService : public virtual IBaseService {
public:
    virtual Ref<HarbixCommodityModel> GetCommonCharm(const Text& /*commodityKey*/) const { return nullptr; }  // of that one's variant
};

class IVanityService : public virtual IBaseService {
public:
    using TileLook = Function<void(const Ref<Sprite>& sprite, const Ref<Template>& lobbyFX)>;

    // Tells again whenever it has more: a larger picture, the effect. Never for a tile that there is not.
    virtual void LoadTile(const Text& /*commodityKey*/, const Text& /*assetContext*/, TileLook) {}
    virtual void LoadPlayerInventory() {}  // from the metagame objects anew
    // Where its picture "Frame" lies; null for one that there is not.
    virtual Text GetFrameAssetBundlePath(const Text& /*commodityKey*/, int /*leagueTierId*/) const { return nullptr; }
    virtual bool OwnsFrame(const Text& /*commodityKey*/) const { return false; }
};

}
