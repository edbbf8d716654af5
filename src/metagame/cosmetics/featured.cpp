#include "metagame/cosmetics/featured.h"

#include "base/order.h"
#include "base/unicode.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "metagame/api/triggers.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/common.h"
#include "modes/api/arena_models.h"
#include "modes/api/masters_service.h"

namespace Lexaro {

namespace {

using Featured = BaseVanityFeaturedModel;

struct FeaturedMetaSortingDTO : DynamicConfigModel {
    int TILE_COLLECTION_PRIORITY = 0, QUEST_PRIORITY = 0, ARENA_TOURNAMENT_PRIORITY = 0,
        LIVE_OPS_PRIORITY = 0, LEXARO_MASTERS_PRIORITY = 0;
    bool SHOW_TILE_COLLECTION = true, SHOW_QUEST = true, SHOW_ARENA_TOURNAMENT = true, SHOW_LIVE_OPS = true,
         SHOW_LEXARO_MASTERS = true;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
using SortingDto = FeaturedMetaSortingDTO;

const RecordType SortingDto::record = RecordType::Of<SortingDto>("FeaturedMetaSortingDTO",
    {RECORD_FIELDS(SortingDto, TILE_COLLECTION_PRIORITY = 1, QUEST_PRIORITY = 2,
        ARENA_TOURNAMENT_PRIORITY = 3, LIVE_OPS_PRIORITY = 4, SHOW_TILE_COLLECTION = 5, SHOW_QUEST = 6,
        SHOW_ARENA_TOURNAMENT = 7, SHOW_LIVE_OPS = 8, LEXARO_MASTERS_PRIORITY = 9,
        SHOW_LEXARO_MASTERS = 10)});

struct DynamicFeaturedTileCollectionDTO : DynamicConfigModel {
    Text EventAssetBundle, TileCollectionCommodityKey, Description, EndDate;
    bool OverrideSorting = false;
    int Sorting = 0;

    DateTime ExpirationDate() const { return GetDateTime(EndDate, DateTime::Max()); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
using CollectionDto = DynamicFeaturedTileCollectionDTO;

const RecordType CollectionDto::record = RecordType::Of<CollectionDto>("DynamicFeaturedTileCollectionDTO",
    {RECORD_FIELDS(CollectionDto, EventAssetBundle = 1, TileCollectionCommodityKey = 2, Description = 3,
        EndDate = 4, OverrideSorting = 5, Sorting = 6)});

Text SeenKey(const TileCollectionModel& collection) {
    return Concat("collection_seen_", collection.RefId);
}

Ref<Featured> New(VanityFeaturedType type, Text name, DateTime end, int sorting) {
    auto featured = Make<Featured>();
    featured->Type = type;
    featured->Name = std::move(name);
    featured->EndDate = end;
    featured->Sorting = sorting;
    return featured;
}

bool HoldsMedals(const Text& commodityKey) {
    Service<ILexaroMastersService> masters;
    return masters->IsReady() && masters->HasPrizeBoxLexaroMasterCurrencyReward(commodityKey);
}

Ref<Featured> FeaturedOf(LexaroArenaModel& arena, int sorting) {
    arena.Update(Clock::Instance()->ServerTime());
    auto chest = std::ranges::find(
        arena.Rewards, HarbixCategoryEnum::CHESTS, [](auto& reward) { return reward->Category(); });
    if (arena.GameState != LexaroArenaModel::ArenaGameStates::ACTIVE || chest == arena.Rewards.end()) {
        return nullptr;
    }
    auto featured = New(VanityFeaturedType::ARENA_TOURNAMENT, LocalizeIfKey(arena.Name),
        arena.ExpiresOn.value_or(DateTime::Max()), sorting);
    featured->BackgroundSpriteAsset = arena.AssetBackground;
    featured->HeaderAsset = arena.AssetStaticLogo;
    if (auto icon = (*chest)->GetIcon()) featured->CentralAsset = *icon;
    featured->ShowLexaroCurrency = HoldsMedals((*chest)->CommodityKey);
    using enum LexaroArenaModel::ArenaTypes;
    const char* type = "LEXARO";
    if (arena.GameType == RARADID) {
        type = "RARADID";
    } else if (arena.GameType == DAROREDI) {
        type = "DAROREDI";
    }
    featured->Ids = {"arena", type};
    featured->OnTouch = [id = arena.Id] {
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA, id);
    };
    return featured;
}

Ref<Featured> FeaturedOf(const Ref<QuestModel>& quest, int sorting) {
    auto featured = New(VanityFeaturedType::QUEST, LocalizeIfKey(quest->DisplayTitle),
        quest->TimerModel->ExpireTime().value_or(DateTime::Max()), sorting);
    featured->BackgroundSpriteAsset = quest->BackgroundSprite;
    if (quest->HasIcon()) featured->HeaderAsset = quest->LogoModel->LogoSprite;
    featured->CentralAsset = quest->Reward;
    featured->ShowLexaroCurrency =
        quest->HarbixRewardModel && HoldsMedals(quest->HarbixRewardModel->CommodityKey);
    featured->Ids = {"quest", quest->Id, quest->ChallengeId};
    featured->OnTouch = [quest] { Service<IQuestService>()->Navigate(quest); };
    return featured;
}

Ref<Featured> FeaturedOf(const Ref<DynamicEventPromoModel>& promo, int sorting) {
    auto featured = New(VanityFeaturedType::LIVE_OPS, promo->HeaderCopy, promo->CountdownDateTime, sorting);
    featured->Description = promo->BodyCopy;
    if (promo->BannerBackground) featured->BackgroundSpriteAsset = *promo->BannerBackground;
    if (promo->LogoSprite) featured->HeaderAsset = *promo->LogoSprite;
    const auto prize = promo->CommodityKey.Empty()
        ? nullptr
        : Service<IHarbixCommodityService>()->GetCommodity(promo->CommodityKey, true);
    if (const auto icon = prize ? prize->GetBestIcon(1) : nullptr) featured->CentralAsset = *icon;
    featured->ShowLexaroCurrency = prize && HoldsMedals(promo->CommodityKey);
    featured->Ids = {Concat("LIVE_OPS_", promo->FeatureId)};
    featured->EventModel = promo;
    return featured;
}

// Loads the promotion. Its own picture appears on the card if the prize has none.
void LoadPromo(const Ref<Featured>& featured) {
    featured->EventModel->Load([featured](bool) {
        if (featured->CentralAsset.IsValid() || !featured->EventModel->ContentSprite) return;
        featured->CentralAsset = *featured->EventModel->ContentSprite;
        featured->RaiseChange();
    });
}

Ref<Featured> FeaturedOf(const CollectionDto& config, int sorting) {
    auto collection = Service<IVanityService>()
                          ->GetBaseVanityModelByKey(config.TileCollectionCommodityKey)
                          .As<TileCollectionModel>();
    if (!collection) {
        Log::Warn("Tile collection event with tile_id couldn't find tile collection with commodity_key",
            {{"tile_id", config.FeatureId}, {"commodity_key", config.TileCollectionCommodityKey}});
        return nullptr;
    }
    auto featured = New(VanityFeaturedType::TILE_COLLECTION, collection->Name, config.ExpirationDate(),
        config.OverrideSorting ? config.Sorting : sorting);
    featured->OverrideSorting = config.OverrideSorting;
    featured->Description = LocalizeIfKey(config.Description);
    featured->IsNew = !PlayerPrefsProxy::HasKey(SeenKey(*collection));
    featured->BackgroundSpriteAsset = {"BG", config.EventAssetBundle};
    featured->BannerAsset = {"BannerBackground", config.EventAssetBundle};
    featured->HeaderAsset = {"Logo_Static", config.EventAssetBundle};
    featured->CentralAsset = {"Content_Static", config.EventAssetBundle};
    featured->Ids = {collection->CommodityKey};
    featured->CollectionModel = collection;
    return featured;
}

Ref<Featured> FeaturedMasters(int sorting) {
    Service<ILexaroMastersService> masters;
    const auto currency = masters->IsReady() ? masters->CurrencyCommodity() : nullptr;
    if (!currency) return nullptr;
    auto featured = New(VanityFeaturedType::LEXARO_MASTERS, "EVENT_TITLE:Masters"_text.Localize(),
        masters->EndsOn().value_or(DateTime::Max()), sorting);
    const Text event =
        ToLower(currency->CommodityKey.View().substr(currency->CommodityKey.View().find('.') + 1));
    featured->BackgroundSpriteAsset = {"Backdrop", Concat("dlc/lexaromasters/", event, ".ab")};
    featured->HeaderAsset = {"Logo_Static", "dlc/events/masters.ab"};
    if (auto tile = masters->FinalTile()) featured->CentralAsset = *tile;
    featured->Ids = {"LexaroMasters", currency->CommodityKey};
    featured->OnTouch = [] {
        Service<ILexaroMastersService>()->Report(MastersInteraction::PROMOTION);
        Service<ILexaroMastersService>()->OpenMastersPopup();
    };
    return featured;
}

// Removes the marks of the last update: some of these tiles may no longer be featured.
void UnmarkTiles() {
    for (auto& tile : Service<IVanityService>()->GetAllTileModels()) {
        if (!std::exchange(tile->IsFeatured, false)) continue;
        tile->SetExpirationDate(tile->DateEnd);
        tile->RaiseChange();
    }
}

void MarkTiles(const CollectionDto& config) {
    if (config.ExpirationDate() <= Clock::Instance()->ServerTime()) return;
    for (auto& tile : Service<IVanityService>()->GetAllTileModels()) {
        if (tile->CollectionCommodityKey != config.TileCollectionCommodityKey) continue;
        tile->IsFeatured = true;
        tile->SetExpirationDate(config.ExpirationDate());
        tile->RaiseChange();
    }
}

}

// ---- A featured card ----

bool Featured::IsTimeLimited() const {
    return IsRealDate(EndDate);
}
bool Featured::IsExpired() const {
    return IsTimeLimited() && EndDate <= Clock::Instance()->ServerTime();
}

bool Featured::AnswersTo(const Text& id) const {
    return std::ranges::any_of(Ids, [&](auto& own) { return EqualIgnoreCase(own, id); });
}

void Featured::MarkAsSeen() {
    if (!std::exchange(IsNew, false)) return;
    PlayerPrefsProxy::PutInt(SeenKey(*CollectionModel), 0);
    RaiseChange();
}

// Cards with OverrideSorting come first, then new cards, then those that end soon.
int Featured::CompareTo(const Featured& other) const {
    auto key = [](const Featured& one) {
        const int overridden = one.OverrideSorting ? -one.Sorting : 0;
        const DateTime end = one.IsTimeLimited() ? one.EndDate : DateTime::Max();
        return std::tuple(
            !one.OverrideSorting, overridden, !one.IsNew, end, -one.Sorting, one.Type, one.Name.View());
    };
    return Sign(key(*this) <=> key(other));
}

// ---- All featured cards ----

void FeaturedContent::Update() {
    Service<IDynamicConfigService> configs;
    const auto sortings = configs->GetAll<SortingDto>(DynamicComponentType::FEATURED_META_SORTING, false);
    const SortingDto sorting = sortings.empty() ? SortingDto() : *sortings[0];

    const Models before = std::exchange(_models, {});
    auto add = [&](bool isShown, Ref<Featured> featured) {
        auto same = [&](auto& other) { return other->Equals(*featured); };
        if (!isShown || !featured || featured->IsExpired() || std::ranges::any_of(_models, same)) return;
        auto known = std::ranges::find_if(before, same);
        if (known == before.end()) {
            if (featured->EventModel) LoadPromo(featured);
            return _models.push_back(featured);
        }
        (*known)->EndDate = featured->EndDate;
        (*known)->OnTouch = featured->OnTouch;
        (*known)->Sorting = featured->Sorting;
        (*known)->OverrideSorting = featured->OverrideSorting;
        _models.push_back(*known);
    };
    for (auto& arena : Arenas) {
        add(sorting.SHOW_ARENA_TOURNAMENT, FeaturedOf(*arena, sorting.ARENA_TOURNAMENT_PRIORITY));
    }
    add(sorting.SHOW_LEXARO_MASTERS, FeaturedMasters(sorting.LEXARO_MASTERS_PRIORITY));
    for (auto& quest : Service<IQuestService>()->GetQuests()) {
        add(sorting.SHOW_QUEST, FeaturedOf(quest, sorting.QUEST_PRIORITY));
    }
    for (auto& promo : Service<IDynamicEventPromoService>()->GetEventPromos(Triggers::EventFeaturedMeta)) {
        add(sorting.SHOW_LIVE_OPS, FeaturedOf(promo, sorting.LIVE_OPS_PRIORITY));
    }
    _collections.clear();
    UnmarkTiles();
    for (auto& config :
        configs->GetAll<CollectionDto>(DynamicComponentType::FEATURED_TILE_COLLECTION, false)) {
        MarkTiles(*config);
        auto featured = FeaturedOf(*config, sorting.TILE_COLLECTION_PRIORITY);
        if (featured && !featured->IsExpired()) _collections.insert(config->TileCollectionCommodityKey);
        add(sorting.SHOW_TILE_COLLECTION, featured);
    }
}

bool FeaturedContent::Features(const VanityTileModel& tile) const {
    return _collections.contains(tile.CollectionCommodityKey);
}

}
