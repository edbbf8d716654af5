// What the cosmetics lobby features at its top: tile collections, quests, arenas with a chest as a prize,
// promotions, and the masters' event.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "base/signal.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class TileCollectionModel;
class VanityTileModel;
struct DynamicEventPromoModel;
struct LexaroArenaModel;

enum class VanityFeaturedType : int32_t {
    TILE_COLLECTION = 0,
    QUEST = 10,
    ARENA_TOURNAMENT = 20,
    LIVE_OPS = 30,
    LEXARO_MASTERS = 40
};
ENUM_NAMES(VanityFeaturedType, TILE_COLLECTION, QUEST, ARENA_TOURNAMENT, LIVE_OPS, LEXARO_MASTERS)

struct VanityFeaturedExpiredEvent : SingletonEvent<VanityFeaturedExpiredEvent> {};

// One featured card.
class BaseVanityFeaturedModel : public ModelBase {
public:
    VanityFeaturedType Type{};
    Text Name;  // also identifies the card
    Text Description;
    DateTime EndDate;
    int Sorting = 0;
    bool OverrideSorting = false;
    bool IsNew = false;
    bool ShowLexaroCurrency = false;  // the prize contains the currency of the masters' event
    AssetConfig BackgroundSpriteAsset, HeaderAsset, CentralAsset;  // each of them may be missing
    AssetConfig BannerAsset;  // replaces the background while the card is open
    std::vector<Text> Ids;  // ids by which links can open the card

    // A tap calls OnTouch. If this isn't set, the card opens and shows its collection or promotion.
    Action<> OnTouch;
    Ref<TileCollectionModel> CollectionModel;
    Ref<DynamicEventPromoModel> EventModel;

    bool IsTimeLimited() const;
    bool IsExpired() const;
    bool ShowEventOverPopupOnTimeOut() const { return Type != VanityFeaturedType::ARENA_TOURNAMENT; }
    bool MatchesId(const Text& id) const;  // whether it is one of Ids, in upper or lower case
    void MarkAsSeen();

    int CompareTo(const BaseVanityFeaturedModel& other) const;
    bool Equals(const BaseVanityFeaturedModel& other) const { return Name == other.Name; }
};

// Collects the featured cards from all sources. An update keeps the models of cards that stay featured.
class FeaturedContent {
public:
    using Models = std::vector<Ref<BaseVanityFeaturedModel>>;

    const Models& All() const { return _models; }
    // Also marks the tiles of featured collections, and sets their expiration dates.
    void Update();
    bool IsFeatured(const VanityTileModel& tile) const;

    std::vector<Ref<LexaroArenaModel>> Arenas;  // the source of the arenas' cards; set before Update

private:
    Models _models;
    std::set<Text> _collectionKeys;  // keys of the featured collections, including those without a card
};

}
