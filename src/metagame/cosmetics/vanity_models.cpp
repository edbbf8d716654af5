/*
 * Turns the player's metagame objects into models for tiles, upgradeable tiles, cards and frames,
 * and loads and frees their pictures. Update copies an object's data into a model, and SetState
 * announces a change of status. Load counts a view and starts LoadArt, whose callback fills in the
 * icon; Unload gives the view back, and Free drops pictures once no view is left. A tile finds its
 * cards through the vanity service, by its RefId and their ParentId, and takes its part counts and
 * its loaded flag from them.
 */
#include "metagame/api/vanity_models.h"

#include "base/order.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/tiles/tile_config.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/common.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/triggers/api/rules_hold.h"

namespace Lexaro {

using enum MetagameObjectStatus;

static LexaroProfileModel& OwnProfile() {
    return *Service<ILexaroProfileService>()->Self();
}
// `file` is appended as it is, so callers pass it with its leading slash.
static Text TileArchive(const Text& commodityKey, const char* file) {
    return HarbixCommodityModel(commodityKey).GetTilePartialPath() + file;
}

// A player who has never equipped a tile wears the default one.
static bool IsWorn(const Text& key, const Text& category) {
    auto equipped = OwnProfile().GetEquipped(category);
    // The fallback is a tile key whatever the category is, so for a frame, with no frame equipped,
    // the keys differ and the answer is false.
    return key == (equipped ? equipped->CommodityKey.View() : CommodityKeys::DEFAULT_TILE);
}

void TileConfig::Describe(PartFields& f) {
    PART_FIELDS(f, TileConfig, SpriteIcon, BaseBackground, LobbyFX, Ingredients);
}

// ---- Common to all cosmetics ----

void BaseVanityModel::Update(const MetagameObjectBase& object, bool raise) {
    const MetagameObjectDto& dto = *object.Dto;
    CommodityKey = dto.Key;
    CategoryKey = dto.CommodityCategory;
    AssetName = dto.AssetName;
    Name = LocalizableString{"COMMODITY_NAME:" + dto.Key, dto.Name}.Localize();
    Class = LocalizeIfKey(dto.Title);
    Description = LocalizeIfKey(dto.Description);
    RefId = dto.Id;
    ParentId = dto.ParentId;
    Type = dto.MetagameObjectType;
    Rarity = object.Rarity();
    LockReason = object.LockReason();
    LevelLockRequirement = object.LevelToUnlock();
    VisibilityRules = dto.VisibilityRules;
    DateStart = dto.DateStart;
    DateEnd = dto.DateEnd;
    // While a tile is featured, it expires together with its feature.
    const bool endsWithFeature = IsFeatured && ExpirationDate > Clock::Instance()->ServerTime();
    // SetExpirationDate also sets IsTimeLimited and IsExpired, so skipping it leaves all three as
    // they are until the feature's date has passed.
    if (!endsWithFeature) SetExpirationDate(DateEnd);

    // If the history holds several OWNED entries, the last one visited wins.
    for (auto& [date, status] : object.StatusHistory) {
        if (status == OWNED) EarnedDate = date;
    }
    // If the player has just got the item, the server sends the date only with the next start.
    if (object.Status() == OWNED && !IsRealDate(EarnedDate)) EarnedDate = Clock::Instance()->ServerTime();
    IsEquipped = IsWorn(CommodityKey, CategoryKey);
    IsEquippable = object.Amount > 0 || object.Status() == OWNED;
    _hasProgress = object.HasProgress();
    PartsTotalNeeded = object.PointsTotalRequired();
    // Capped so that surplus points don't exceed full progress: 12 points earned of 10 required
    // count as 10.
    PartsCollected = std::min(object.PointsEarned(), PartsTotalNeeded);
    // For a model with children this replaces the two point counts above with counts of cards, so
    // it has to come after them.
    UpdateCardCounts();
    SetState(object.Status());
    if (raise) RaiseChange();
}

// For a card the template follows the state; the other types keep the template they have. The
// event is raised only for a real change, and after State holds the new value, so listeners can
// read it from the model.
void BaseVanityModel::SetState(MetagameObjectStatus state) {
    if (Type == MetagameObjectType::Card) {
        Template = state == LOCKED ? VanityTemplate::LOCKED_INGREDIENT : VanityTemplate::INGREDIENT;
    }
    const auto before = std::exchange(State, state);
    if (before != state) VanityStateChangedEvent::Raise(this);
}

// Counts whole cards and not their points: a tile with five cards, two of them complete, gets 2 of
// 5. Without children the point counts from Update stay.
void BaseVanityModel::UpdateCardCounts() {
    if (Children.empty()) return;
    PartsTotalNeeded = int(Children.size());
    PartsCollected = int(std::ranges::count_if(Children, [](auto& card) { return card->IsComplete(); }));
}

void BaseVanityModel::SetExpirationDate(DateTime date) {
    ExpirationDate = date;
    IsTimeLimited = IsRealDate(date);
    // A date equal to the current server time already counts as expired.
    IsExpired = date <= Clock::Instance()->ServerTime();
}

// Changes the state locally, without an updated object. The next Update overwrites it with the
// status of the object.
void BaseVanityModel::Unlock() {
    SetState(UNLOCKED);
    RaiseChange();
}

// Sets the flag directly instead of asking the clock, so listeners of the event find IsExpired
// already true. A model without a real end date can't time out.
void BaseVanityModel::TimeOut() {
    if (!IsTimeLimited) return;
    IsExpired = true;
    RaiseChange();
    VanityExpiredEvent::Raise(this);
}

// Only passes the wish on. IsEquipped changes later, when the service hears the equipped event and
// runs Update on this model.
void BaseVanityModel::Equip() {
    if (!IsEquipped && IsComplete()) Service<IVanityService>()->Equip(*this);
}

// A pending card isn't counted here, because the service completes pending cards by itself.
bool BaseVanityModel::IsReadyToComplete() const {
    return (Type == MetagameObjectType::Tile || Type == MetagameObjectType::UpgradeableTile) &&
        State == PENDING_COMPLETION;
}

// One collected part of one child is enough. So this can be true while PartsCollected is still 0,
// because that counts only complete cards.
bool BaseVanityModel::HasProgress() const {
    return _hasProgress ||
        std::ranges::any_of(Children, [](auto& child) { return child->PartsCollected > 0; });
}

// Adds up missing parts, not cards: a card with 1 of 3 parts adds 2. No child can add a negative
// number, since its collected parts are capped at its total. Without children the result is 0.
int BaseVanityModel::NeededCardsLeft() const {
    int left = 0;
    for (auto& child : Children) left += child->PartsTotalNeeded - child->PartsCollected;
    return left;
}

// Without visibility rules the answer is false, so this tells whether a rule expressly shows the
// model. The service takes it as one of several reasons to list a tile.
bool BaseVanityModel::IsVisible() const {
    return HasVisibilityRules() && RulesHold(VisibilityRules, OwnProfile().UserId);
}

// ---- Loading pictures ----

template <class A>
void BaseVanityModel::LoadArt(
    const AssetConfig& asset, const Text& assetContext, Function<void(const Ref<A>&)> done) {
    // The entry is made before the request starts, so that the check at the end can tell a load
    // that is still running from one that has already finished. An id for each call lets several
    // loads of one model run side by side.
    const int loadId = _nextLoadId++;
    _pendingLoads[loadId] = {};
    auto onLoaded = [this, loadId, done = std::move(done)](const Ref<A>& art) {
        // Without its connection, the routine that is calling this function would stop.
        const auto finishedLoad = _pendingLoads.extract(loadId);
        // `finishedLoad` holds the connection, if one was stored yet, until this function returns.
        // The entry itself is already gone, so `done` can start new loads.
        done(art);
    };
    Connection connection = Service<IAssetService>()->LoadAsset<A>(asset, std::move(onLoaded), assetContext);
    // `onLoaded` may have been called already, and has then removed the entry.
    if (_pendingLoads.contains(loadId)) _pendingLoads[loadId] = std::move(connection);
}

// Asks for the children anew at each load, because the service may have got other cards since the
// last one. The parent counts as loaded only when all its children do.
void BaseVanityModel::HydrateChildren(const Text& assetContext) {
    Children = Service<IVanityService>()->GetBaseVanityModelsByParentId(RefId, CategoryKey);
    UpdateCardCounts();
    // The children keep this function while they load, and the parent may be gone by the time they
    // finish, hence the weak reference.
    auto updateIsLoaded = [self = Weak(this)] {
        if (!self) return;
        self->IsLoaded = std::ranges::all_of(self->Children, [](auto& child) { return child->IsLoaded; });
        if (self->IsLoaded) self->RaiseChange();
    };
    // Runs over a copy, because a child that finishes at once calls `updateIsLoaded` inside the
    // loop, and whoever hears of the change might replace Children.
    for (auto child : std::vector(Children)) child->Load(assetContext, updateIsLoaded);
    // Without children nobody would call the function. As all_of is true for an empty list, the
    // model then counts as loaded at once.
    if (Children.empty()) updateIsLoaded();
}

// Gives back one view on the model and on each child but drops no picture; that is left to Free.
// The count stops at 0, so a surplus call isn't charged against the next Load.
void BaseVanityModel::Unload() {
    _viewCount = std::max(_viewCount - 1, 0);
    for (auto& child : Children) child->Unload();
}

// While this model has a view, nothing is dropped, not even in its children. Otherwise each child
// still checks its own count, so a card that is viewed by itself keeps its icon.
void BaseVanityModel::Free() {
    if (_viewCount > 0) return;
    Config = nullptr;
    Icon = nullptr;
    IsLoaded = false;
    for (auto& child : Children) child->Free();
}

// ---- Tiles ----

VanityTileModel::VanityTileModel(const MetagameTileObject& object) : _hasPoints(object.PointsEarned() > 0) {
    Template = VanityTemplate::TILE;
    // Has to come first, because it sets Rarity and CommodityKey, which the next two steps read.
    Update(object, false);
    MaxRarity = Rarity;
    ApplyStyleOf(object);
}

// Works out what depends on the key: "Tile.Jewels.Ruby" belongs to "Collection.Jewels". A key
// without a dot gives just "Collection.". This is apart from Update because an upgradeable tile
// repeats it only when it moves to another step.
void VanityTileModel::ApplyStyleOf(const MetagameTileObject& object) {
    const auto parts = Split(CommodityKey, ".");
    CollectionCommodityKey = Concat("Collection.", parts.size() > 1 ? parts[1] : Text());
    SourceFeatureIds = object.RelatedFeatureIds();
    TileAssetConfig = GetAssetConfig("Tile", CommodityKey);
    SmallTileAssetConfig = {"Tile", TileArchive(CommodityKey, "/Small.ab")};
    // The bundle with the large picture also holds the TileConfig that Load asks for.
    AssetBundlePath = TileAssetConfig.assetBundleName;
}

AssetConfig VanityTileModel::GetAssetConfig(Text assetName, const Text& commodityKey) {
    return {std::move(assetName), TileArchive(commodityKey, "/Lobby.ab")};
}

// The view is counted before the load starts, because the callback checks the count and may run at
// once. A config that arrives after the last Unload is ignored. `done` is called in either case
// and doesn't wait for the cards, so callers have to check Config and can't rely on IsLoaded.
void VanityTileModel::Load(const Text& assetContext, Action<> done) {
    ++_viewCount;
    LoadArt<TileConfig>(
        {"TileConfig", AssetBundlePath}, assetContext, [this, assetContext, done](auto& config) {
            if (config && _viewCount > 0) {
                Config = config;
                Icon = config->SpriteIcon;
                HydrateChildren(assetContext);
            }
            if (done) done();
        });
}

// Takes no view, unlike Load. A null result is passed on to `done`, and the next call then tries
// again. Free leaves this picture in place.
void VanityTileModel::LoadSmallTile(const Text& assetContext, Action<Ref<Sprite>> done) {
    if (SmallTile) return done(SmallTile);
    LoadArt<Sprite>(SmallTileAssetConfig, assetContext, [this, done](auto& sprite) {
        SmallTile = sprite;
        done(SmallTile);
    });
}

// Works like LoadSmallTile, except that Free drops this picture when the tile has no views.
void VanityTileModel::LoadLargeTile(const Text& assetContext, Action<Ref<Sprite>> done) {
    if (Tile) return done(Tile);
    LoadArt<Sprite>(TileAssetConfig, assetContext, [this, done](auto& sprite) {
        Tile = sprite;
        done(Tile);
    });
}

void VanityTileModel::LoadBoardTile(const Text& assetContext, Action<> done) {
    if (BoardTileConfig) return done();
    // The member BoardTileConfig hides the type of the same name, so the type needs its full name
    // here. `done` gets no argument; callers read the member afterwards.
    LoadArt<::Lexaro::BoardTileConfig>(
        {"Tile", TileArchive(CommodityKey, "/board.ab")}, assetContext, [this, done](auto& style) {
            BoardTileConfig = style;
            done();
        });
}

// Repeats the check of the base class, because Tile must stay while a view is open.
void VanityTileModel::Free() {
    if (_viewCount > 0) return;
    Tile = nullptr;
    BaseVanityModel::Free();
}

void VanityTileModel::Collect() {
    if (State != PENDING_COMPLETION) {
        if (LockReason == MetagameLockReason::SOCIAL) {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_VIP);
        }
        return;
    }
    if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    // The strong reference keeps the tile alive until the answer arrives, because the popup needs
    // it.
    Service<IVanityService>()->Complete(*this, [tile = RefTo(this)](bool isCompleted) {
        if (isCompleted) {
            Service<IPopupsService>()->OpenPopup(VanityPopups::AcquiredItem(tile, tile->VanityContextPlace));
        }
    });
}

// A negative result puts this tile first. Tiles that can be collected lead and are sorted among
// themselves by name alone. For the others the first rule that applies decides, and the name
// settles a tie.
int VanityTileModel::CompareTo(const VanityTileModel& other) const {
    auto rankOf = [](const VanityTileModel& tile) {
        switch (tile.State) {
            case UNLOCKED: return 0;
            case LOCKED: return 1;
            case COMPLETED: return 2;
            default: return 3;
        }
    };
    int order = OrderTrueFirst(State == PENDING_COMPLETION, other.State == PENDING_COMPLETION);
    if (!order && State != PENDING_COMPLETION) {
        if (FeaturedPriority > 0 || other.FeaturedPriority > 0) {
            // The higher priority comes first, whatever the states are: 5 against 2 gives 2 - 5 =
            // -3.
            order = other.FeaturedPriority - FeaturedPriority;
        } else if (State != other.State) {
            order = rankOf(*this) - rankOf(other);
        } else if (State == UNLOCKED) {
            order = CompareUnlocked(other);
        } else if (IsEquipped != other.IsEquipped) {
            // Of two tiles in the same state, the equipped one goes last.
            order = OrderTrueFirst(!IsEquipped, !other.IsEquipped);
        } else {
            // The higher level comes first: 20 against 10 gives 10 - 20 = -10.
            order = other.LevelLockRequirement - LevelLockRequirement;
        }
    }
    return order ? order : Sign(Name.View() <=> other.Name.View());
}

// Tuples compare from left to right and false sorts before true, so a negated flag brings the
// tiles that have it to the front. The last element means missing cards for a begun tile and
// newness for another one. The two are not compared with each other, because the second element
// has already separated such tiles.
int VanityTileModel::CompareUnlocked(const VanityTileModel& other) const {
    auto sortKey = [](const VanityTileModel& tile) {
        const bool hasBegun = tile.HasProgress() || tile._hasPoints;
        // Of the tiles that the player has begun, those with the fewest missing cards come first.
        return std::tuple(!tile.IsTimeLimited, !hasBegun, !tile.IsFeatured,
            hasBegun ? tile.NeededCardsLeft() : !tile.IsNew);
    };
    return Sign(sortKey(*this) <=> sortKey(other));
}

// ---- Upgradeable tiles ----

UpgradeableTileModel::UpgradeableTileModel(Ref<MetagameUpgradeableCollectionModel> collection)
    : Collection(std::move(collection)), Upgrades(Collection->GetTiles()) {
    Template = VanityTemplate::TILE;
    // Fixed for the whole tile, while Rarity follows the step that is shown.
    MaxRarity = MetagameRarity::LEGENDARY;
    // Without steps there is nothing to copy, so the model gets no key, and the service leaves it
    // out of its list.
    if (Upgrades.empty()) {
        Log::Error("Configuration Error: Upgradeable tile without upgrades",
            {{"collection-key", Collection->Dto->Key}});
    } else {
        ShowCurrentUpgrade();
    }
}

// Returns the step that the player has equipped, or else can collect, or else has collected last, if the next
// one is open. Otherwise returns the final step.
Ref<MetagameUpgradeableTileModel> UpgradeableTileModel::GetCurrentUpgrade() const {
    auto equippedStep = std::ranges::find_if(
        Upgrades, [](auto& step) { return IsWorn(step->Dto->Key, CommodityKeys::CategoryKeys::Tiles); });
    if (equippedStep != Upgrades.end()) return *equippedStep;
    Ref<MetagameUpgradeableTileModel> lastCollected;
    // With COMPLETED, UNLOCKED, LOCKED the loop remembers the first step and returns it on
    // reaching the second. With COMPLETED, PENDING_COMPLETION it returns the second.
    for (auto& step : Upgrades) {
        const auto status = step->Status();
        if (status == PENDING_COMPLETION) return step;
        if (status == UNLOCKED && lastCollected) return lastCollected;
        if (status == COMPLETED || status == OWNED) lastCollected = step;
    }
    // Needs at least one step, as back() is undefined for an empty list. The constructor checks
    // for that before it gets here.
    return Upgrades.back();
}

// The keys are compared before Update, which overwrites CommodityKey. During construction the key
// isn't set yet, so the style is applied then, too. The result tells Refresh whether the stored
// pictures are out of date.
bool UpgradeableTileModel::ShowCurrentUpgrade() {
    const auto step = GetCurrentUpgrade();
    const bool hasChanged = step->Dto->Key != CommodityKey;
    Update(*step, false);
    if (hasChanged) ApplyStyleOf(*step);
    return hasChanged;
}

// The object passed in isn't used, because a change to one step can make another one current.
// GetCurrentUpgrade therefore looks at all steps again.
void UpgradeableTileModel::Refresh(const MetagameObjectBase&) {
    if (ShowCurrentUpgrade()) {
        // The load methods return a stored picture at once, so the pictures of the former step
        // have to go first. The load below passes Unload as its callback, which gives back the
        // view that it took.
        SmallTile = nullptr;
        Tile = nullptr;
        BoardTileConfig = nullptr;
        // The views that show the tile need the new pictures.
        Load(AssetContext::OTHER, {this, &BaseVanityModel::Unload});
    }
    RaiseChange();
}

// Looks at the final step alone, whichever step is shown now.
int UpgradeableTileModel::GetLastUpgradeAmount() const {
    return Upgrades.empty() ? 0 : Upgrades.back()->CurrencyToComplete();
}

// The event counts as active for this tile only if its currency is the one that the collection
// uses. A service that isn't ready, or a missing currency on either side, gives false.
bool UpgradeableTileModel::IsEventActive() const {
    Service<ILexaroMastersService> masters;
    const auto ownCurrency = Collection->GetCurrency();
    const auto eventCurrency = masters->IsReady() ? masters->CurrencyCommodity() : nullptr;
    return ownCurrency && eventCurrency && ownCurrency->Dto->Key == eventCurrency->CommodityKey;
}

// Matches the key of any step, not only the one shown, so that a search by key leads from all
// steps to this one model.
bool UpgradeableTileModel::HasCommodityKey(const Text& key) const {
    return std::ranges::any_of(Upgrades, [&](auto& step) { return step->Dto->Key == key; });
}

// ---- Cards ----

// "Card.Jewels.Ruby.3" is the third picture of "Tile.Jewels.Ruby".
TileIngredientModel::TileIngredientModel(const MetagameObjectBase& object) {
    Update(object, false);
    // For "Card.Jewels.Ruby.3" the last dot splits off "3", which becomes sprite index 2, and
    // "Card.Jewels.Ruby" goes on to TileArchive. If there is no dot, `dot + 1` wraps around to 0
    // and the whole key is tried as a number.
    const size_t dot = CommodityKey.View().rfind('.');
    const auto number = ParseNumber<int>(CommodityKey.View().substr(dot + 1));
    if (number && *number > 0) {
        _spriteIndex = size_t(*number - 1);
        AssetBundlePath = TileArchive(CommodityKey.View().substr(0, dot), "/lobby.ab");
    } else {
        Log::Error("Couldn't parse commodity_key", {{"commodity_key", CommodityKey}});
    }
}

// The picture comes out of the tile's config, by index. An index past the end leaves the icon as
// it was, but IsLoaded is set all the same: the tile waits for all its cards, and one missing
// picture would otherwise keep it from counting as loaded.
void TileIngredientModel::Load(const Text& assetContext, Action<> done) {
    ++_viewCount;
    LoadArt<TileConfig>({"TileConfig", AssetBundlePath}, assetContext, [this, done](auto& config) {
        if (config && _spriteIndex < config->Ingredients.size()) {
            Config = config;
            Icon = config->Ingredients[_spriteIndex];
        }
        IsLoaded = true;
        RaiseChange();
        if (done) done();
    });
}

// ---- Frames ----

FrameModel::FrameModel(const MetagameObjectBase& object) {
    Template = VanityTemplate::FRAME;
    Update(object, false);
}

// Names with "Leagues" in them take the picture of the player's tier, so tier 4 gives
// "dlc/frames/leagues/4.ab". Other frames use their own name in lower case: "Witch" gives
// "dlc/frames/witch.ab".
Text FrameModel::GetAssetBundlePath(int leagueTierId) const {
    if (AssetName.View().find("Leagues") != std::string_view::npos) {
        return Concat("dlc/frames/leagues/", leagueTierId, ".ab");
    }
    return Concat("dlc/frames/", ToLower(AssetName), ".ab");
}

void FrameModel::Load(const Text& assetContext, Action<> done) {
    ++_viewCount;
    // Worked out at each load, because the player's league tier may have changed since the last
    // one.
    AssetBundlePath = GetAssetBundlePath(OwnProfile().LeagueTierId);
    LoadArt<Sprite>({"Frame", AssetBundlePath}, assetContext, [this, done](auto& sprite) {
        if (sprite && _viewCount > 0) {
            Icon = sprite;
            IsLoaded = true;
            RaiseChange();
        }
        if (done) done();
    });
    // Only a frame that is for sale needs its listing, and one that has been found is kept. This
    // request runs independently of the picture, so either may arrive first.
    if (State != PURCHASABLE || PurchaseModel) return;
    Service<ILexaroPurchaseService>()->GetProducts("AvatarFrames", [self = Weak(this)](const auto& listings) {
        for (auto& listing : listings) {
            if (self && listing->Name == self->CommodityKey) {
                self->PurchaseModel = listing;
                self->RaiseChange();
            }
        }
    });
}

}
