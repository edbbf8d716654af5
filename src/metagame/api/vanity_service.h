// The tiles and frames with which players adorn themselves.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Engine {
class Sprite;
class Template;
}

namespace Lexaro {

class IVanityService : public virtual IBaseService {
public:
    using TileLook = Function<void(const Ref<Sprite>& sprite, const Ref<Template>& lobbyFX)>;

    // Tells again whenever it has more: a larger picture, the effect. Never for a tile that there is not.
    virtual void LoadTile(const Text& /*commodityKey*/, const Text& /*assetContext*/, TileLook) {}
    virtual bool OwnsFrame(const Text& /*commodityKey*/) const { return false; }
};

}
