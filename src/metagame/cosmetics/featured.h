// What the top of the cosmetics lobby promotes: a collection of tiles, a quest, an arena with a chest, a promotion.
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

class BaseVanityFeaturedModel : public ModelBase {
public:
    VanityFeaturedType Type{};
    Text Name;  // by which it is known again
    Text Description;
    DateTime EndDate;
    int Sorting = 0;
    bool OverrideSorting = false;
    bool IsNew = false;
    bool ShowLexaroCurrency = false;  // its prize holds the masters' medals
    AssetConfig BackgroundSpriteAsset, HeaderAsset, CentralAsset;  // each may be missing
    // once it is open, in place of the background
    AssetConfig BannerAsset;
    std::vector<Text> Ids;  // by which a link may name it

    Action<> OnTouch;  // for the kinds that lead elsewhere,
    Ref<TileCollectionModel> CollectionModel;  // and what the others show when they open
    Ref<DynamicEventPromoModel> EventModel;

    bool IsTimeLimited() const;
    bool IsExpired() const;
    bool ShowEventOverPopupOnTimeOut() const { return Type != VanityFeaturedType::ARENA_TOURNAMENT; }
    bool AnswersTo(const Text& id) const;
    void MarkAsSeen();

    int CompareTo(const BaseVanityFeaturedModel& other) const;
    bool Equals(const BaseVanityFeaturedModel& other) const { return Name == other.Name; }
};

// Gathers them from their sources. One that was there before stays the same object.
class FeaturedContent {
public:
    using Models = std::vector<Ref<BaseVanityFeaturedModel>>;

    const Models& All() const { return _models; }
    void Update();  // also tells the tiles of featured collections that they are, and until when
    bool Features(const VanityTileModel& tile) const;

    std::vector<Ref<LexaroArenaModel>> Arenas;

private:
    Models _models;
    std::set<Text> _collections;  // by key; also those that have no card
};

}
