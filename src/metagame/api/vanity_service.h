// Finds, loads and equips cosmetics: the tiles with which players play, and the frames of their avatars.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Engine {
class Sprite;
class Template;
}

namespace Lexaro {

class BaseVanityFeaturedModel;
class BaseVanityModel;
class DynamicSourceInformationModel;
class FrameModel;
class TileCollectionModel;
class TileIngredientModel;
class VanityTileModel;

struct VanityServiceInitializedEvent {};
struct VanityServiceUpdateEvent {};  // some cosmetics have changed
struct VanityFeaturedUpdatedEvent : SingletonEvent<VanityFeaturedUpdatedEvent> {
    std::vector<Ref<BaseVanityFeaturedModel>> FeaturedList;
};

class IVanityService : public virtual IBaseService {
public:
    using Tiles = std::vector<Ref<VanityTileModel>>;
    using Frames = std::vector<Ref<FrameModel>>;
    using TileCallback = Function<void(const Ref<Sprite>& sprite, const Ref<Template>& lobbyFX)>;

    virtual void LoadPlayerInventory() = 0;  // updates all models from the metagame objects

    // ---- Lists, in the manifest's order ----
    virtual const Tiles& GetAllTileModels() const = 0;
    virtual Tiles GetAvailableTilesModels() const = 0;  // tiles that the player has or can work towards
    virtual Tiles GetOwnedTilesModels() const = 0;
    virtual const std::vector<Ref<TileCollectionModel>>& GetCollections() const = 0;
    // Without showBetaFrames, an unreleased frame is only included if the player owns it.
    virtual Frames GetFrames(bool showBetaFrames) const = 0;
    virtual Frames GetOwnedFrames() const = 0;

    // ---- Single models, or null ----
    // Finds an upgradeable tile by the key of any of its steps.
    virtual Ref<VanityTileModel> GetTileModel(const Text& key) const = 0;
    // Finds the exact step of an upgradeable tile. For an unknown key, returns the default tile, which is
    // "Tile.Global".
    virtual Ref<VanityTileModel> GetTileModelOrDefault(const Text& key) = 0;
    virtual Ref<TileIngredientModel> GetTileCardModel(const Text& key) const = 0;
    virtual Ref<FrameModel> GetFrameModel(const Text& key) const = 0;
    virtual Ref<BaseVanityModel> GetBaseVanityModelByKey(const Text& key) const = 0;
    virtual Ref<BaseVanityModel> GetBaseVanityModelByRefId(int id) const = 0;  // only finds tiles
    virtual std::vector<Ref<BaseVanityModel>> GetBaseVanityModelsByParentId(
        int id, const Text& categoryOfParent) const = 0;

    // Loads the tile of any player, for views that only show it. Doesn't call `look` if there is no picture.
    virtual void LoadTile(const Text& key, const Text& assetContext, TileCallback look) = 0;
    virtual std::vector<Ref<DynamicSourceInformationModel>> GetWhereToFindModelsByIds(
        const std::vector<int>& ids) const = 0;

    // ---- Actions of the player ----
    virtual void Equip(const BaseVanityModel& model) = 0;
    virtual void Unequip(const BaseVanityModel& frame) = 0;
    // Only works for models whose state is PENDING_COMPLETION.
    virtual void Complete(const BaseVanityModel& model, Answer<bool> done = nullptr) = 0;

    // ---- The lobby ----
    virtual void UpdateFeatured() = 0;
    virtual void MarkFeaturedCollectionAsSeen(BaseVanityFeaturedModel& collection) = 0;
    virtual void UpdateLockedTiles() = 0;  // unlocks the tiles that the player's level allows
    virtual int GetPipCount() const = 0;
    // Starts the tutorials about tiles that are due.
    virtual void CheckFtue() = 0;
};

}
