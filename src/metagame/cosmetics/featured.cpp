/*
 * Builds the list of featured cards from arenas, the masters event, quests, promotions and tile
 * collections. FeaturedContent::Update reads the sort settings, has a function for each source
 * make the cards, and passes them to addCard, which drops those that can't be shown and reuses
 * equal ones from the last update. It also marks the tiles of featured collections, which changes
 * tile models shared through the vanity service. The methods of a card decide its order, its
 * expiry and whether it still counts as new, which is remembered in the player's preferences.
 */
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

using FeaturedCard = BaseVanityFeaturedModel;

// The defaults apply if the server sends no such config: every source is shown, with the same
// priority.
struct FeaturedMetaSortingDTO : DynamicConfigModel {
    int TILE_COLLECTION_PRIORITY = 0, QUEST_PRIORITY = 0, ARENA_TOURNAMENT_PRIORITY = 0,
        LIVE_OPS_PRIORITY = 0, LEXARO_MASTERS_PRIORITY = 0;
    bool SHOW_TILE_COLLECTION = true, SHOW_QUEST = true, SHOW_ARENA_TOURNAMENT = true, SHOW_LIVE_OPS = true,
         SHOW_LEXARO_MASTERS = true;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
using SortingDto = FeaturedMetaSortingDTO;

// A number belongs to its field and doesn't follow the order in the struct:
// LEXARO_MASTERS_PRIORITY has 9, though it is declared before SHOW_TILE_COLLECTION with 5. A new
// field needs a number that isn't in use.
const RecordType SortingDto::record = RecordType::Of<SortingDto>("FeaturedMetaSortingDTO",
    {RECORD_FIELDS(SortingDto, TILE_COLLECTION_PRIORITY = 1, QUEST_PRIORITY = 2,
        ARENA_TOURNAMENT_PRIORITY = 3, LIVE_OPS_PRIORITY = 4, SHOW_TILE_COLLECTION = 5, SHOW_QUEST = 6,
        SHOW_ARENA_TOURNAMENT = 7, SHOW_LIVE_OPS = 8, LEXARO_MASTERS_PRIORITY = 9,
        SHOW_LEXARO_MASTERS = 10)});
const ComponentKind<SortingDto> sortingKind{DynamicComponentType::FEATURED_META_SORTING};

struct DynamicFeaturedTileCollectionDTO : DynamicConfigModel {
    Text EventAssetBundle, TileCollectionCommodityKey, Description, EndDate;
    bool OverrideSorting = false;
    int Sorting = 0;

    // Without a usable end date this is DateTime::Max(), which IsRealDate takes as no limit, so
    // the collection doesn't expire.
    DateTime ExpirationDate() const { return GetDateTime(EndDate, DateTime::Max()); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
using CollectionDto = DynamicFeaturedTileCollectionDTO;

const RecordType CollectionDto::record = RecordType::Of<CollectionDto>("DynamicFeaturedTileCollectionDTO",
    {RECORD_FIELDS(CollectionDto, EventAssetBundle = 1, TileCollectionCommodityKey = 2, Description = 3,
        EndDate = 4, OverrideSorting = 5, Sorting = 6)});
const ComponentKind<CollectionDto> collectionKind{DynamicComponentType::FEATURED_TILE_COLLECTION};

// MakeCollectionCard looks for this key and MarkAsSeen writes it. With another prefix, collections
// that players have already seen would count as new again.
Text SeenKey(const TileCollectionModel& collection) {
    return Concat("collection_seen_", collection.RefId);
}

Ref<FeaturedCard> MakeCard(VanityFeaturedType type, Text name, DateTime end, int sorting) {
    auto card = Make<FeaturedCard>();
    card->Type = type;
    card->Name = std::move(name);
    card->EndDate = end;
    card->Sorting = sorting;
    return card;
}

// False until the masters service is ready, so the question about the reward isn't asked before
// that.
bool HasMedals(const Text& commodityKey) {
    Service<ILexaroMastersService> masters;
    return masters->IsReady() && masters->HasPrizeBoxLexaroMasterCurrencyReward(commodityKey);
}

// Gives null unless the arena is active and has a chest among its rewards, since the chest
// supplies the picture in the middle of the card.
Ref<FeaturedCard> MakeArenaCard(LexaroArenaModel& arena, int sorting) {
    // GameState is read below, so the arena is first brought up to the server's time.
    arena.Update(Clock::Instance()->ServerTime());
    auto chest = std::ranges::find(
        arena.Rewards, HarbixCategoryEnum::CHESTS, [](auto& reward) { return reward->Category(); });
    if (arena.GameState != LexaroArenaModel::ArenaGameStates::ACTIVE || chest == arena.Rewards.end()) {
        return nullptr;
    }
    auto card = MakeCard(VanityFeaturedType::ARENA_TOURNAMENT, LocalizeIfKey(arena.Name),
        arena.ExpiresOn.value_or(DateTime::Max()), sorting);
    card->BackgroundSpriteAsset = arena.AssetBackground;
    card->HeaderAsset = arena.AssetStaticLogo;
    if (auto icon = (*chest)->GetIcon()) card->CentralAsset = *icon;
    card->ShowLexaroCurrency = HasMedals((*chest)->CommodityKey);
    using enum LexaroArenaModel::ArenaTypes;
    const char* type = "LEXARO";
    if (arena.GameType == RARADID) {
        type = "RARADID";
    } else if (arena.GameType == DAROREDI) {
        type = "DAROREDI";
    }
    // The ids name the type of the arena and not its room, so MatchesId finds the card whichever
    // room is open.
    card->Ids = {"arena", type};
    // Copies the id, because the arena is only a reference here and the card may be touched much
    // later. Popups are closed before the arena opens, or they would cover it.
    card->OnTouch = [id = arena.Id] {
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA, id);
    };
    return card;
}

Ref<FeaturedCard> MakeQuestCard(const Ref<QuestModel>& quest, int sorting) {
    auto card = MakeCard(VanityFeaturedType::QUEST, LocalizeIfKey(quest->DisplayTitle),
        quest->TimerModel->ExpireTime().value_or(DateTime::Max()), sorting);
    card->BackgroundSpriteAsset = quest->BackgroundSprite;
    if (quest->HasIcon()) card->HeaderAsset = quest->LogoModel->LogoSprite;
    card->CentralAsset = quest->Reward;
    card->ShowLexaroCurrency = quest->HarbixRewardModel && HasMedals(quest->HarbixRewardModel->CommodityKey);
    card->Ids = {"quest", quest->Id, quest->ChallengeId};
    // The captured reference keeps the quest alive as long as the card can be touched.
    card->OnTouch = [quest] { Service<IQuestService>()->Navigate(quest); };
    return card;
}

Ref<FeaturedCard> MakePromoCard(const Ref<DynamicEventPromoModel>& promo, int sorting) {
    auto card = MakeCard(VanityFeaturedType::LIVE_OPS, promo->HeaderCopy, promo->CountdownDateTime, sorting);
    card->Description = promo->BodyCopy;
    if (promo->BannerBackground) card->BackgroundSpriteAsset = *promo->BannerBackground;
    if (promo->LogoSprite) card->HeaderAsset = *promo->LogoSprite;
    // The prize is optional. Without a key it isn't looked up, and the lines below check for null
    // before they use it.
    const auto prize = promo->CommodityKey.Empty()
        ? nullptr
        : Service<IHarbixCommodityService>()->GetCommodity(promo->CommodityKey, true);
    if (const auto icon = prize ? prize->GetBestIcon(1) : nullptr) card->CentralAsset = *icon;
    card->ShowLexaroCurrency = prize && HasMedals(promo->CommodityKey);
    card->Ids = {Concat("LIVE_OPS_", promo->FeatureId)};
    // Also tells addCard that this card has something to load.
    card->EventModel = promo;
    return card;
}

// Loads the promotion. Its own picture appears on the card if the prize has none.
void LoadPromo(const Ref<FeaturedCard>& card) {
    // The callback holds the card, so it still exists when the loading ends, even if an update has
    // dropped it by then.
    card->EventModel->Load([card](bool) {
        if (card->CentralAsset.IsValid() || !card->EventModel->ContentSprite) return;
        card->CentralAsset = *card->EventModel->ContentSprite;
        // The card may already be on the screen, so its view has to learn of the late picture.
        card->RaiseChange();
    });
}

// Gives null, with a warning in the log, if the key doesn't lead to a tile collection. One wrong
// config therefore costs its own card and not the whole list.
Ref<FeaturedCard> MakeCollectionCard(const CollectionDto& config, int sorting) {
    auto collection = Service<IVanityService>()
                          ->GetBaseVanityModelByKey(config.TileCollectionCommodityKey)
                          .As<TileCollectionModel>();
    if (!collection) {
        Log::Warn("Tile collection event with tile_id couldn't find tile collection with commodity_key",
            {{"tile_id", config.FeatureId}, {"commodity_key", config.TileCollectionCommodityKey}});
        return nullptr;
    }
    // A config that overrides the sorting brings its own number; otherwise the priority shared by
    // the collections applies.
    auto card = MakeCard(VanityFeaturedType::TILE_COLLECTION, collection->Name, config.ExpirationDate(),
        config.OverrideSorting ? config.Sorting : sorting);
    card->OverrideSorting = config.OverrideSorting;
    card->Description = LocalizeIfKey(config.Description);
    // Only the presence of the key counts, not its value.
    card->IsNew = !PlayerPrefsProxy::HasKey(SeenKey(*collection));
    card->BackgroundSpriteAsset = {"BG", config.EventAssetBundle};
    card->BannerAsset = {"BannerBackground", config.EventAssetBundle};
    card->HeaderAsset = {"Logo_Static", config.EventAssetBundle};
    card->CentralAsset = {"Content_Static", config.EventAssetBundle};
    card->Ids = {collection->CommodityKey};
    card->CollectionModel = collection;
    return card;
}

Ref<FeaturedCard> MakeMastersCard(int sorting) {
    Service<ILexaroMastersService> masters;
    const auto currency = masters->IsReady() ? masters->CurrencyCommodity() : nullptr;
    if (!currency) return nullptr;
    auto card = MakeCard(VanityFeaturedType::LEXARO_MASTERS, "EVENT_TITLE:Masters"_text.Localize(),
        masters->EndsOn().value_or(DateTime::Max()), sorting);
    // Takes the part after the first dot in lower case: "X.Abc" gives "abc" and thus
    // "dlc/lexaromasters/abc.ab". Without a dot, find gives npos, adding 1 wraps it to 0, and the
    // whole key is used.
    const Text eventName =
        ToLower(currency->CommodityKey.View().substr(currency->CommodityKey.View().find('.') + 1));
    card->BackgroundSpriteAsset = {"Backdrop", Concat("dlc/lexaromasters/", eventName, ".ab")};
    card->HeaderAsset = {"Logo_Static", "dlc/events/masters.ab"};
    if (auto tile = masters->FinalTilePicture()) card->CentralAsset = *tile;
    card->Ids = {"LexaroMasters", currency->CommodityKey};
    card->OnTouch = [] {
        Service<ILexaroMastersService>()->ReportInteraction(MastersInteraction::PROMOTION);
        Service<ILexaroMastersService>()->OpenMastersPopup();
    };
    return card;
}

// Removes the marks of the last update: some of these tiles may no longer be featured.
void UnmarkFeaturedTiles() {
    for (auto& tile : Service<IVanityService>()->GetAllTileModels()) {
        // Clears the mark and tells in one step whether it was set, so tiles that weren't featured
        // are neither changed nor announced.
        if (!std::exchange(tile->IsFeatured, false)) continue;
        // MarkFeaturedTiles has put the end of the feature here, so the tile gets its own date
        // back.
        tile->SetExpirationDate(tile->DateEnd);
        tile->RaiseChange();
    }
}

void MarkFeaturedTiles(const CollectionDto& config) {
    // A collection that has ended marks no tiles. An end at exactly the current time counts as
    // over, as in IsExpired.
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

bool FeaturedCard::IsTimeLimited() const {
    return IsRealDate(EndDate);
}
bool FeaturedCard::IsExpired() const {
    // Without a real date a card doesn't expire. This check is needed because DateTime::Min()
    // would otherwise count as long past.
    return IsTimeLimited() && EndDate <= Clock::Instance()->ServerTime();
}

bool FeaturedCard::MatchesId(const Text& id) const {
    return std::ranges::any_of(Ids, [&](auto& own) { return EqualIgnoreCase(own, id); });
}

void FeaturedCard::MarkAsSeen() {
    // Calling this again does nothing. It also guards the next line: MakeCollectionCard sets IsNew
    // together with CollectionModel, which the key is made from.
    if (!std::exchange(IsNew, false)) return;
    PlayerPrefsProxy::PutInt(SeenKey(*CollectionModel), 0);
    RaiseChange();
}

// Cards with OverrideSorting come first, then new cards, then those that end soon.
int FeaturedCard::CompareTo(const FeaturedCard& other) const {
    // Tuples are compared from left to right and the smaller one comes first. Flags are therefore
    // negated to put true first, and Sorting is negated to put high numbers first: 5 and 3 become
    // -5 and -3.
    auto sortKey = [](const FeaturedCard& card) {
        // Among overriding cards, Sorting counts before newness and end date. For the others this
        // is 0, so that their Sorting only decides when those two are equal.
        const int overridden = card.OverrideSorting ? -card.Sorting : 0;
        const DateTime end = card.IsTimeLimited() ? card.EndDate : DateTime::Max();
        return std::tuple(
            !card.OverrideSorting, overridden, !card.IsNew, end, -card.Sorting, card.Type, card.Name.View());
    };
    return Sign(sortKey(*this) <=> sortKey(other));
}

// ---- All featured cards ----

void FeaturedContent::Update() {
    Service<IDynamicConfigService> configs;
    const auto sortings = configs->GetAll(sortingKind, false);
    // Only the first config counts if there are several.
    const SortingDto sorting = sortings.empty() ? SortingDto() : *sortings[0];

    // The list is rebuilt from nothing, so a card whose source has vanished disappears without
    // further work.
    const Models oldCards = std::exchange(_models, {});
    auto addCard = [&](bool isShown, Ref<FeaturedCard> card) {
        auto isSameCard = [&](auto& other) { return other->Equals(*card); };
        // The order matters: a maker may return null, so that is ruled out before the card is
        // used. Of two equal cards, the one added first stays.
        if (!isShown || !card || card->IsExpired() || std::ranges::any_of(_models, isSameCard)) return;
        // An equal card from the last update keeps its object, and with it a picture that was
        // loaded later. Only its date, touch action and sorting are renewed, so an arena's card
        // leads to the room that is open now.
        auto oldCard = std::ranges::find_if(oldCards, isSameCard);
        if (oldCard == oldCards.end()) {
            // Done for new cards only, so that an update doesn't load the same promotion again.
            if (card->EventModel) LoadPromo(card);
            return _models.push_back(card);
        }
        (*oldCard)->EndDate = card->EndDate;
        (*oldCard)->OnTouch = card->OnTouch;
        (*oldCard)->Sorting = card->Sorting;
        (*oldCard)->OverrideSorting = card->OverrideSorting;
        _models.push_back(*oldCard);
    };
    for (auto& arena : Arenas) {
        addCard(sorting.SHOW_ARENA_TOURNAMENT, MakeArenaCard(*arena, sorting.ARENA_TOURNAMENT_PRIORITY));
    }
    addCard(sorting.SHOW_LEXARO_MASTERS, MakeMastersCard(sorting.LEXARO_MASTERS_PRIORITY));
    for (auto& quest : Service<IQuestService>()->GetQuests()) {
        addCard(sorting.SHOW_QUEST, MakeQuestCard(quest, sorting.QUEST_PRIORITY));
    }
    for (auto& promo : Service<IDynamicEventPromoService>()->GetEventPromos(Triggers::EventFeaturedMeta)) {
        addCard(sorting.SHOW_LIVE_OPS, MakePromoCard(promo, sorting.LIVE_OPS_PRIORITY));
    }
    _collectionKeys.clear();
    // Must come before the loop, which sets the marks anew; afterwards it would erase them.
    UnmarkFeaturedTiles();
    for (auto& config : configs->GetAll(collectionKind, false)) {
        MarkFeaturedTiles(*config);
        auto card = MakeCollectionCard(*config, sorting.TILE_COLLECTION_PRIORITY);
        // Doesn't depend on SHOW_TILE_COLLECTION: a collection counts as featured even if that
        // setting hides its card.
        if (card && !card->IsExpired()) _collectionKeys.insert(config->TileCollectionCommodityKey);
        addCard(sorting.SHOW_TILE_COLLECTION, card);
    }
}

bool FeaturedContent::IsFeatured(const VanityTileModel& tile) const {
    // Answers as of the last Update. A collection that ends after it stays in the set until the
    // next one.
    return _collectionKeys.contains(tile.CollectionCommodityKey);
}

}
