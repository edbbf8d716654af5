// Cosmetics as screens show them: tiles, the cards of which some are made, their collections, and the frames of avatars.
// Each mirrors one metagame object; the vanity service keeps them up to date.
//
// Art is counted: a view calls Load when it begins to show a model and Unload when it stops; Free drops what nobody shows.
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

// How a tile is shown outside a match: "TileConfig" in its lobby archive.
class TileConfig final : public Asset {
public:
    static void Describe(PartFields& f);

    Ref<Sprite> SpriteIcon;
    Ref<Sprite> BaseBackground;  // behind it, on cards and popups
    Ref<Template> LobbyFX;  // around it; most have none
    std::vector<Ref<Sprite>> Ingredients;  // the pictures of its cards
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
    int PartsTotalNeeded = 0, PartsCollected = 0;  // points; once its cards are loaded, cards
    bool IsEquipped = false, IsEquippable = false;
    bool IsTimeLimited = false, IsExpired = false;
    DateTime DateStart, DateEnd, ExpirationDate, EarnedDate;  // featured ones expire with their feature
    std::vector<Ref<RuleDto>> VisibilityRules;
    // of a frame that is for sale, once it is loaded and the store has answered
    Ref<PurchaseItemModel> PurchaseModel;

    // ---- From Load ----
    Text AssetBundlePath;
    Ref<Sprite> Icon;
    Ref<TileConfig> Config;
    std::vector<Ref<BaseVanityModel>> Children;
    bool IsLoaded = false;  // they too

    // ---- Set by the screens that show it ----
    VanityTemplate Template{};
    bool IsFeatured = false, IsNew = false, IsSelected = false;
    Action<Ref<BaseVanityModel>> Selected;
    Action<bool> CollectedOrEquipped;  // by its button; true for the former
    Text VanityContextPlace;  // for the analytics

    void Update(const MetagameObjectBase& object, bool raise = true);
    void SetExpirationDate(DateTime date);
    void Unlock();
    void TimeOut();  // its countdown has ended
    void Equip();  // one that is the player's, unless he wears it already

    // answers also when the art is missing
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
    bool IsVisible() const;  // by those rules: not without any
    bool Equals(const BaseVanityModel& other) const { return CommodityKey == other.CommodityKey; }

protected:
    template <class A>
    void LoadArt(const AssetConfig& asset, const Text& assetContext, Function<void(const Ref<A>&)> done);
    void HydrateChildren(const Text& assetContext);

    int _requestors = 0;

private:
    void SetState(MetagameObjectStatus state);
    void CountCards();

    bool _hasProgress = false;
    std::map<int, Connection> _loads;  // under way
    int _nextLoad = 0;
};

class VanityTileModel : public BaseVanityModel {
public:
    explicit VanityTileModel(const MetagameTileObject& object);
    // in that tile's lobby archive
    static AssetConfig GetAssetConfig(Text assetName, const Text& commodityKey);

    Text CollectionCommodityKey;
    std::vector<int> Sources;  // where it is to be found
    int FeaturedPriority = 0;
    AssetConfig TileAssetConfig, SmallTileAssetConfig;
    Ref<Sprite> Tile, SmallTile;  // with a letter; bare
    Ref<::Lexaro::BoardTileConfig> BoardTileConfig;

    virtual bool HasCommodityKey(const Text& key) const { return key == CommodityKey; }
    virtual void Refresh(const MetagameObjectBase& object) { Update(object); }

    void Load(const Text& assetContext, Action<> done = nullptr) override;
    void LoadSmallTile(const Text& assetContext, Action<Ref<Sprite>> done);
    void LoadLargeTile(const Text& assetContext, Action<Ref<Sprite>> done);
    void LoadBoardTile(const Text& assetContext, Action<> done);
    void Free() override;

    void Collect();  // one that is ready, with its celebration

    // as the lobby lists them: what needs the player first
    int CompareTo(const VanityTileModel& other) const;

protected:
    VanityTileModel() = default;
    void TakeStyleOf(const MetagameTileObject& object);

private:
    int CompareUnlocked(const VanityTileModel& other) const;
    bool _hasPoints = false;
};

// A tile of the masters, which grows step by step. It stands for the step that matters now.
class UpgradeableTileModel final : public VanityTileModel {
public:
    // of no use without steps
    explicit UpgradeableTileModel(Ref<MetagameUpgradeableCollectionModel> collection);

    const Ref<MetagameUpgradeableCollectionModel> Collection;
    const std::vector<Ref<MetagameUpgradeableTileModel>> Upgrades;

    Ref<MetagameUpgradeableTileModel> GetCurrentUpgrade() const;
    int GetLastUpgradeAmount() const;
    bool IsEventActive() const;  // its currency is that of the masters' running event
    bool HasCommodityKey(const Text& key) const override;
    void Refresh(const MetagameObjectBase& object) override;

private:
    bool ShowCurrentUpgrade();  // whether it is another
};

// Its tiles are those whose parent it is.
class TileCollectionModel final : public BaseVanityModel {
public:
    explicit TileCollectionModel(const MetagameObjectBase& object) { Update(object, false); }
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
    // where its picture "Frame" lies: the leagues' changes with the tier
    Text GetAssetBundlePath(int leagueTierId) const;
    void Load(const Text& assetContext, Action<> done = nullptr) override;
};

}
