// Cosmetics as screens show them: tiles, the cards that make up some tiles, collections of tiles, and the
// frames of avatars. Each model shows one metagame object, and the vanity service keeps it up to date.
//
// Views share the pictures of a model. A view calls Load when it starts to show the model, and Unload when
// it stops. Free releases the pictures if no view uses them.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "engine/asset.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/enums/metagame.h"

namespace Engine {
class Sprite;
class Template;
}

namespace Harbix {
struct RuleDto;
}

namespace Lexaro {

class BaseVanityModel;
class BoardTileConfig;
class MetagameObjectBase;
class MetagameTileObject;
class MetagameUpgradeableCollectionModel;
class MetagameUpgradeableTileModel;
struct PurchaseItemModel;

enum class VanityTemplate : int32_t {
    FULL = 0,
    HALF = 1,
    TILE = 2,
    INGREDIENT = 3,
    FRAME = 4,
    LOCKED_INGREDIENT = 5,
    EMPTY = 6
};
ENUM_NAMES(VanityTemplate, FULL, HALF, TILE, INGREDIENT, FRAME, LOCKED_INGREDIENT, EMPTY)

struct VanityStateChangedEvent : SingletonEvent<VanityStateChangedEvent> {
    BaseVanityModel* Model = nullptr;
};
struct VanityExpiredEvent : SingletonEvent<VanityExpiredEvent> {
    BaseVanityModel* Model = nullptr;
};

// The asset "TileConfig" in a tile's lobby archive. Its pictures show the tile outside of matches.
class TileConfig final : public Asset {
public:
    static void Describe(PartFields& f);

    Ref<Sprite> SpriteIcon;
    Ref<Sprite> BaseBackground;  // behind the tile, on cards and popups
    Ref<Template> LobbyFX;       // an effect around the tile; most tiles have none
    std::vector<Ref<Sprite>> Ingredients;  // the pictures of the tile's cards
};

class BaseVanityModel : public ModelBase, public Tracked, public Referable {
public:
    // ---- From the metagame object ----
    Text CommodityKey, CategoryKey, AssetName;
    Text Name, Class, Description;  // in the player's language
    int RefId = 0, ParentId = 0;
    MetagameObjectType Type{};
    MetagameRarity Rarity{}, MaxRarity{};
    MetagameObjectStatus State{};
    MetagameLockReason LockReason{};
    int LevelLockRequirement = 0;
    // At first, these count points. Once Load has found the tile's cards, they count complete cards.
    int PartsTotalNeeded = 0, PartsCollected = 0;
    bool IsEquipped = false, IsEquippable = false;
    bool IsTimeLimited = false, IsExpired = false;
    // A featured tile expires together with its promotion, so ExpirationDate can differ from DateEnd.
    DateTime DateStart, DateEnd, ExpirationDate, EarnedDate;
    std::vector<Ref<RuleDto>> VisibilityRules;
    // The store's offer, if this is a frame that the player can buy. Load asks the store for it.
    Ref<PurchaseItemModel> PurchaseModel;

    // ---- From Load ----
    Text AssetBundlePath;
    Ref<Sprite> Icon;
    Ref<TileConfig> Config;
    std::vector<Ref<BaseVanityModel>> Children;
    bool IsLoaded = false;  // including Children

    // ---- Set by the screens that show the model ----
    VanityTemplate Template{};
    bool IsFeatured = false, IsNew = false, IsSelected = false;
    Action<Ref<BaseVanityModel>> Selected;
    Action<bool>
        OnCollectedOrEquipped;  // called by the card's button: true for collected, false for equipped
    Text VanityContextPlace;  // for analytics

    void Update(const MetagameObjectBase& object, bool raise = true);
    void SetExpirationDate(DateTime date);
    void Unlock();
    void TimeOut();  // called when the countdown has ended
    void Equip();  // does nothing if the player doesn't own the cosmetic, or has equipped it already

    // Calls `done` even if the pictures are missing.
    virtual void Load(const Text& /*assetContext*/, Action<> /*done*/ = nullptr) {}
    void Unload();
    virtual void Free();

    bool IsReadyToComplete() const;
    bool IsComplete() const {
        return State == MetagameObjectStatus::COMPLETED || State == MetagameObjectStatus::OWNED;
    }
    bool HasProgress() const;
    int NeededCardsLeft() const;
    bool HasVisibilityRules() const { return !VisibilityRules.empty(); }
    bool IsVisible() const;  // whether VisibilityRules are met; false if there are none
    bool Equals(const BaseVanityModel& other) const { return CommodityKey == other.CommodityKey; }

protected:
    template <class A>
    void LoadArt(const AssetConfig& asset, const Text& assetContext, Function<void(const Ref<A>&)> done);
    void HydrateChildren(const Text& assetContext);

    int _viewCount = 0;  // how many views use the pictures

private:
    void SetState(MetagameObjectStatus state);
    void UpdateCardCounts();

    bool _hasProgress = false;
    std::map<int, Connection> _pendingLoads;  // the pictures that are being loaded
    int _nextLoadId = 0;
};

class VanityTileModel : public BaseVanityModel {
public:
    explicit VanityTileModel(const MetagameTileObject& object);
    // The asset of that name in the tile's lobby archive.
    static AssetConfig GetAssetConfig(Text assetName, const Text& commodityKey);

    Text CollectionCommodityKey;
    std::vector<int> SourceFeatureIds;  // the ids of the features that can bring the tile
    int FeaturedPriority = 0;
    AssetConfig TileAssetConfig, SmallTileAssetConfig;
    Ref<Sprite> Tile;  // with a letter
    Ref<Sprite> SmallTile;  // without a letter
    Ref<::Lexaro::BoardTileConfig> BoardTileConfig;

    virtual bool HasCommodityKey(const Text& key) const { return key == CommodityKey; }
    virtual void Refresh(const MetagameObjectBase& object) { Update(object); }

    void Load(const Text& assetContext, Action<> done = nullptr) override;
    void LoadSmallTile(const Text& assetContext, Action<Ref<Sprite>> done);
    void LoadLargeTile(const Text& assetContext, Action<Ref<Sprite>> done);
    void LoadBoardTile(const Text& assetContext, Action<> done);
    void Free() override;

    // Collects the tile if the player has completed it, and opens a popup that celebrates it.
    void Collect();

    // The order of tiles in the lobby. Tiles that the player can collect come first.
    int CompareTo(const VanityTileModel& other) const;

protected:
    VanityTileModel() = default;
    void ApplyStyleOf(const MetagameTileObject& object);

private:
    int CompareUnlocked(const VanityTileModel& other) const;
    bool _hasPoints = false;
};

// A tile of the masters, which the player upgrades step by step. The model shows the current step.
class UpgradeableTileModel final : public VanityTileModel {
public:
    // A model without any steps can't be used.
    explicit UpgradeableTileModel(Ref<MetagameUpgradeableCollectionModel> collection);

    const Ref<MetagameUpgradeableCollectionModel> Collection;
    const std::vector<Ref<MetagameUpgradeableTileModel>> Upgrades;

    Ref<MetagameUpgradeableTileModel> GetCurrentUpgrade() const;
    int GetLastUpgradeAmount() const;
    bool IsEventActive() const;  // whether the masters' running event uses the tile's currency
    bool HasCommodityKey(const Text& key) const override;
    void Refresh(const MetagameObjectBase& object) override;

private:
    bool ShowCurrentUpgrade();  // returns whether the current step has changed
};

// A collection of tiles. The ParentId of the tiles is the collection's RefId.
class TileCollectionModel final : public BaseVanityModel {
public:
    explicit TileCollectionModel(const MetagameObjectBase& object) { Update(object, /*raise=*/false); }
};

class TileIngredientModel final : public BaseVanityModel {
public:
    explicit TileIngredientModel(const MetagameObjectBase& object);
    void Load(const Text& assetContext, Action<> done = nullptr) override;

private:
    size_t _spriteIndex = 0;
};

class FrameModel final : public BaseVanityModel {
public:
    explicit FrameModel(const MetagameObjectBase& object);
    // The archive that contains the picture "Frame". The leagues' frame has an archive for each tier.
    Text GetAssetBundlePath(int leagueTierId) const;
    void Load(const Text& assetContext, Action<> done = nullptr) override;
};

}
