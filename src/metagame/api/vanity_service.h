// The tiles and frames with which players adorn themselves (vanity_models.h).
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
struct VanityServiceUpdateEvent {};  // some have changed
struct VanityFeaturedUpdatedEvent : SingletonEvent<VanityFeaturedUpdatedEvent> {
    std::vector<Ref<BaseVanityFeaturedModel>> FeaturedList;
};

class IVanityService : public virtual IBaseService {
public:
    using Tiles = std::vector<Ref<VanityTileModel>>;
    using Frames = std::vector<Ref<FrameModel>>;
    using TileLook = Function<void(const Ref<Sprite>& sprite, const Ref<Template>& lobbyFX)>;

    virtual void LoadPlayerInventory() = 0;  // from the metagame objects anew

    // ---- Lists, in the manifest's order ----
    virtual const Tiles& GetAllTileModels() const = 0;
    virtual Tiles GetAvailableTilesModels() const = 0;  // those that the player has, or can work towards
    virtual Tiles GetOwnedTilesModels() const = 0;
    virtual const std::vector<Ref<TileCollectionModel>>& GetCollections() const = 0;
    // else the unreleased ones only for who owns them
    virtual Frames GetFrames(bool showBetaFrames) const = 0;
    virtual Frames GetOwnedFrames() const = 0;

    // ---- One, or null ----
    // an upgradeable tile answers for each of its steps
    virtual Ref<VanityTileModel> GetTileModel(const Text& key) const = 0;
    // the very step; "Tile.Global" for an unknown key
    virtual Ref<VanityTileModel> GetTileModelOrDefault(const Text& key) = 0;
    virtual Ref<TileIngredientModel> GetTileCardModel(const Text& key) const = 0;
    virtual Ref<FrameModel> GetFrameModel(const Text& key) const = 0;
    virtual Ref<BaseVanityModel> GetBaseVanityModelByKey(const Text& key) const = 0;
    virtual Ref<BaseVanityModel> GetBaseVanityModelByRefId(int id) const = 0;  // a tile
    virtual std::vector<Ref<BaseVanityModel>> GetBaseVanityModelsByParentId(
        int id, const Text& categoryOfParent) const = 0;

    // Anybody's tile, for views that only show it. Never answers when there is no picture.
    virtual void LoadTile(const Text& key, const Text& assetContext, TileLook look) = 0;
    virtual std::vector<Ref<DynamicSourceInformationModel>> GetWhereToFindModelsByIds(
        const std::vector<int>& ids) const = 0;

    // ---- What the player does ----
    virtual void Equip(const BaseVanityModel& model) = 0;
    virtual void Unequip(const BaseVanityModel& frame) = 0;
    // one that is PENDING_COMPLETION
    virtual void Complete(const BaseVanityModel& model, Answer<bool> done = nullptr) = 0;

    // ---- The lobby ----
    virtual void UpdateFeatured() = 0;
    virtual void MarkFeaturedCollectionAsSeen(BaseVanityFeaturedModel& collection) = 0;
    virtual void UpdateLockedTiles() = 0;  // by the player's level
    virtual int GetPipCount() const = 0;
    virtual void CheckFtue() = 0;
};

}
