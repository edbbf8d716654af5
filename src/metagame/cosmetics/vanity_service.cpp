/*
 * Keeps the player's tiles, cards, collections and frames as models that follow the metagame
 * inventory. LoadPlayerInventory builds the lists; afterwards events lead to UpdateByKey for
 * single objects or to UpdateFeatured for featured content. Equipping and completing go out to the
 * profile and metagame services, and the models change when the resulting events come back.
 * Changes that can affect the lobby's counters end in SendFooterPipEvent. The feature at the end
 * registers the service and supplies a few counts as facts.
 */
#include "framework/mvvm/of_player.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/triggers.h"
#include "metagame/api/vanity_service.h"

#include "app/lobby/api/lobby_badge_service.h"
#include "app/lobby/api/lobby_events.h"
#include "education/api/ftue_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/log_error_once.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/challenge_model.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/metagame_analytics.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/cosmetics/featured.h"
#include "metagame/cosmetics/register.h"
#include "metagame/cosmetics/where_to_find.h"
#include "modes/api/arena_models.h"
#include "modes/api/events_lobby_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "social/api/contacts.h"

namespace Lexaro {

namespace {

using enum MetagameObjectStatus;

// Shared by Init, which whitelists these triggers, and CheckFtue, which checks them, so both work
// with the same list.
const std::vector<Text> FTUE_TRIGGERS = {Triggers::EnterBoardLobby, EnumName(FtueSequences::VANITY_TWO)};
// These are asset names, not commodity keys; GetFrames compares them with AssetName.
const std::vector<Text> BETA_FRAMES = {"Witch", "Founder"};

struct CosmeticChoiceEvent final : AnalyticsEvent {
    // The values are taken from the model at once, so the event still describes the moment of the
    // choice if the model changes before it is published.
    CosmeticChoiceEvent(const BaseVanityModel& model, const char* action)
        : _spec{{"item_id", model.CommodityKey}, {"item_name", model.Name},
              {"item_category", model.CategoryKey}, {"action_type", action},
              {"context", model.VanityContextPlace}} {}
    Text GetAnalyticsEventName() const override { return "cosmetic_choice"; }
    Value::Map ToEventSpec() const override { return _spec; }

private:
    Value::Map _spec;
};

// Gives null if nothing matches. `matches` gets the model itself and not the reference, so the
// list must not contain null.
template <class M>
Ref<M> FindFirst(const std::vector<Ref<M>>& models, auto matches) {
    auto found = std::ranges::find_if(models, [&](auto& model) { return matches(*model); });
    return found == models.end() ? nullptr : *found;
}

// Compares only the model's own key. For an upgradeable tile that is the key of the step shown
// now, while GetTileModel accepts the key of any step.
template <class M>
Ref<M> FindByKey(const std::vector<Ref<M>>& models, const Text& key) {
    return FindFirst(models, [&](auto& model) { return model.CommodityKey == key; });
}

// Takes the list by value and erases from that copy, so the service's own list stays whole and the
// order is kept.
template <class M>
std::vector<Ref<M>> Filter(std::vector<Ref<M>> models, auto matches) {
    std::erase_if(models, [&](auto& model) { return !matches(*model); });
    return models;
}

// Accepts OWNED alone; a model in the state COMPLETED doesn't pass.
bool IsOwned(const BaseVanityModel& model) {
    return model.State == OWNED;
}

// Everything here belongs to one player. The service gets it through OfPlayer, and Init calls
// ClearPlayerData before it fills it again.
struct LooksOfPlayer {
    IVanityService::Tiles _tiles;
    // Tiles that players may wear but that aren't in _tiles: steps of upgradeable tiles, and tiles that are
    // no longer available.
    IVanityService::Tiles _unlistedTiles;
    std::vector<Ref<TileIngredientModel>> _cards;
    std::vector<Ref<TileCollectionModel>> _collections;
    IVanityService::Frames _frames;
    FeaturedContent _featured;
    // Turns false once GetTileModelOrDefault has asked for a refresh, so that a tile that stays
    // missing doesn't cause a new request at each call.
    bool _mayRefreshInventory = true;
    TickerTimeout _freeArtTimer;
};

class VanityService final : public BaseService,
                            OfPlayer<LooksOfPlayer>,
                            public IVanityService,
                            public Tracked {
public:
    void LoadPlayerInventory() override;

    const Tiles& GetAllTileModels() const override { return _tiles; }
    Tiles GetAvailableTilesModels() const override {
        return Filter(_tiles, [this](auto& tile) { return IsTileAvailable(tile); });
    }
    Tiles GetOwnedTilesModels() const override { return Filter(_tiles, IsOwned); }
    const std::vector<Ref<TileCollectionModel>>& GetCollections() const override { return _collections; }
    // A beta frame that the player owns is listed even if `showBetaFrames` is false.
    Frames GetFrames(bool showBetaFrames) const override {
        return Filter(_frames, [&](auto& frame) {
            return showBetaFrames || IsOwned(frame) || !std::ranges::count(BETA_FRAMES, frame.AssetName);
        });
    }
    Frames GetOwnedFrames() const override { return Filter(_frames, IsOwned); }

    // Finds an upgradeable tile by any of its steps, so the model's own key can differ from `key`.
    // The unlisted tiles are not searched.
    Ref<VanityTileModel> GetTileModel(const Text& key) const override {
        return FindFirst(_tiles, [&](auto& tile) { return tile.HasCommodityKey(key); });
    }
    Ref<VanityTileModel> GetTileModelOrDefault(const Text& key) override;
    Ref<TileIngredientModel> GetTileCardModel(const Text& key) const override {
        return FindByKey(_cards, key);
    }
    Ref<FrameModel> GetFrameModel(const Text& key) const override { return FindByKey(_frames, key); }
    Ref<BaseVanityModel> GetBaseVanityModelByKey(const Text& key) const override;
    // Searches the tiles only, which is what UpdateByKey needs to get from a card to its tile. The
    // id of a card, a collection or a frame gives null.
    Ref<BaseVanityModel> GetBaseVanityModelByRefId(int id) const override {
        return FindFirst(_tiles, [&](auto& tile) { return tile.RefId == id; });
    }
    std::vector<Ref<BaseVanityModel>> GetBaseVanityModelsByParentId(
        int id, const Text& categoryOfParent) const override;

    void LoadTile(const Text& key, const Text& assetContext, TileCallback look) override;
    std::vector<Ref<DynamicSourceInformationModel>> GetWhereToFindModelsByIds(
        const std::vector<int>& ids) const override {
        return FindSources(ids);
    }

    void Equip(const BaseVanityModel& model) override;
    void Unequip(const BaseVanityModel& frame) override;
    void Complete(const BaseVanityModel& model, Answer<bool> done) override;

    void UpdateFeatured() override;
    void MarkFeaturedCollectionAsSeen(BaseVanityFeaturedModel& collection) override;
    void UpdateLockedTiles() override;
    int GetPipCount() const override;
    void CheckFtue() override;

private:
    void Init() override;
    template <class Event>
    void On(Function<void(const Event&)> handler) {
        _connections += DomainEvents::RegisterDomainEventHandler<Event>(std::move(handler));
    }
    // Asked from the profile at each call and not stored, so that an inventory that has been
    // replaced is picked up.
    MetagameObjectInventory& Inventory() const { return *_profile->Self()->MetagameInventory; }

    Ref<VanityTileModel> FindExactTile(const Text& key);
    bool IsTileAvailable(const VanityTileModel& tile) const;
    void UpdateByKey(const Text& key);
    void OnEquippedChanged(const HarbixCommodityModel& commodity);
    void NotifyFeaturedChanged();
    void SendFooterPipEvent();
    void FreeUnusedArt();

    Service<ILexaroProfileService> _profile;
    Service<IMetagameObjectService> _metagame;
};

}

// The lists are filled before the handlers are registered, so a handler doesn't meet empty lists
// just because loading hasn't run. The event that announces the service comes last, when both
// steps are done.
void VanityService::Init() {
    ClearPlayerData();
    if (Service<IEventsLobbyService>()->FeatureEnabled()) {
        Service<IFtueService>()->AddWhitelisted(FTUE_TRIGGERS);
    }
    LoadPlayerInventory();

    // All keys are handled first; the counters and the event then go out once for the whole batch.
    On<MetagameObjectsUpdatedEvent>([this](auto& updated) {
        for (auto& key : updated.Keys) UpdateByKey(key);
        SendFooterPipEvent();
        DomainEvents::Raise(VanityServiceUpdateEvent{});
    });
    On<LexaroEquippedEvent>([this](auto& event) { OnEquippedChanged(*event.Commodity); });
    On<LexaroUnequippedEvent>([this](auto& event) { OnEquippedChanged(*event.Commodity); });
    On<AddressBookConnectedStatusChangedEvent>([this](auto& event) {
        if (event.Status == ConnectedStatus::Connected) _metagame->Eval();
    });
    On<FacebookAttachedEvent>([this](auto&) { _metagame->Eval(); });
    On<FeatureAvailabilityStatusChangedEvent>([this](auto&) { SendFooterPipEvent(); });
    On<VanityFeaturedExpiredEvent>([this](auto&) { UpdateFeatured(); });
    On<ChallengesUpdatedEvent>([this](auto&) { UpdateFeatured(); });
    On<LexaroArenaUpdateEvent>([this](auto& event) {
        // Stored first, so that the update that follows already sees the new arenas.
        _featured.Arenas = event.Cards;
        UpdateFeatured();
    });
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] { UpdateFeatured(); });
    On<NavigationEvent>([this](auto& event) {
        if (event.Route == NavigationRoute::GAME) {
            // Going into a game is the moment to give up pictures. The timer moves this out of the
            // event handler, so that screens that close on the same event get the chance to give
            // their views back first.
            _freeArtTimer = TickerTimeout(0, [this] { FreeUnusedArt(); });
        }
    });
    DomainEvents::Raise(VanityServiceInitializedEvent{});
}

// ---- The models ----

// Screens may be showing the models, so those that exist already are updated instead of replaced.
void VanityService::LoadPlayerInventory() {
    auto updateOrAdd = []<class M>(std::vector<Ref<M>>& models, const std::vector<Ref<M>>& oldModels,
                           const auto& object) {
        // Looks among the models from before the reload. A model whose object is no longer in the
        // inventory isn't looked up and so drops out of the list.
        auto existing = FindByKey(oldModels, object.Dto->Key);
        if (existing) existing->Update(object);
        models.push_back(existing ? existing : Make<M>(object));
    };
    // The old lists are moved into locals, which leaves the members empty for refilling and keeps
    // the old models alive until the search below is over.
    const auto oldTiles = std::exchange(_tiles, {});
    const auto oldCards = std::exchange(_cards, {});
    const auto oldCollections = std::exchange(_collections, {});
    const auto oldFrames = std::exchange(_frames, {});
    for (auto& object : Inventory().Get()) {
        // The name test below leaves out the first letter, so that it matches "Android" as well as
        // "android".
        if (auto tile = object.As<MetagameTileModel>()) {
            // Tiles with "Android" in their names are left out.
            if (tile->Dto->Name.View().find("ndroid") == std::string_view::npos) {
                updateOrAdd(_tiles, oldTiles, *tile);
            }
        } else if (object.Is<MetagameCardModel>()) {
            updateOrAdd(_cards, oldCards, *object);
        } else if (object.Is<MetagameCollectionModel>()) {
            updateOrAdd(_collections, oldCollections, *object);
        } else if (object.Is<MetagameAvatarFrameModel>()) {
            updateOrAdd(_frames, oldFrames, *object);
        }
    }
    for (auto& object : Inventory().Get(MetagameObjectType::UpgradeableCollection)) {
        // A new model is built first, because only that tells which step is current now, and its
        // key is needed to search the old tiles. The old model is kept only if it shows the same
        // step and has the same list of steps; otherwise the new one takes its place.
        auto tile = Make<UpgradeableTileModel>(object.As<MetagameUpgradeableCollectionModel>());
        if (tile->Upgrades.empty()) continue;
        auto known = FindByKey(oldTiles, tile->CommodityKey).As<UpgradeableTileModel>();
        _tiles.push_back(known && known->Upgrades == tile->Upgrades ? known : tile);
    }
    // Cards that are ready are collected without a tap.
    for (auto& card : _cards) Complete(*card, nullptr);
    // Comes after the lists are filled, because the counters that it sends out are counted over
    // the new tiles.
    UpdateFeatured();
}

// Does nothing if the inventory has no such object. Tiles go through Refresh, because an
// upgradeable tile may have to move to another step; the other models are simply updated. A card
// is also collected if it is ready, and its tile is updated after it, since the tile's counts
// depend on its cards. That call ends in the tile branch, so the recursion goes only one level up.
void VanityService::UpdateByKey(const Text& key) {
    const auto object = Inventory().Get(key);
    if (!object) return;
    const auto model = GetBaseVanityModelByKey(key);
    if (auto tile = model.As<VanityTileModel>()) {
        tile->Refresh(*object);
    } else if (model) {
        model->Update(*object);
        if (!model.Is<TileIngredientModel>()) return;
        Complete(*model, nullptr);
        if (auto parent = GetBaseVanityModelByRefId(model->ParentId)) UpdateByKey(parent->CommodityKey);
    } else if (object.Is<MetagameTileObject>() || object.Is<MetagameCardModel>() ||
        object.Is<MetagameAvatarFrameModel>()) {
        LoadPlayerInventory();  // the object is new
    }
}

// IsEquipped is worked out from the profile each time a model is updated, so the same handler
// serves both equipping and unequipping.
void VanityService::OnEquippedChanged(const HarbixCommodityModel& commodity) {
    UpdateByKey(commodity.CommodityKey);
    // The default tile is worn while no other tile is equipped, so it may have changed, too.
    if (commodity.CategoryKey == CommodityKeys::CategoryKeys::Tiles) UpdateByKey(CommodityKeys::DEFAULT_TILE);
}

// An upgradeable tile answers for all its steps, so the model returned may have another key than
// the one asked for.
Ref<BaseVanityModel> VanityService::GetBaseVanityModelByKey(const Text& key) const {
    if (auto tile = GetTileModel(key)) return tile;
    if (auto card = FindByKey(_cards, key)) return card;
    if (auto collection = FindByKey(_collections, key)) return collection;
    return FindByKey(_frames, key);
}

// The parent's category decides which list can hold children: tiles have cards, and collections
// have tiles. Any other category, such as that of the frames, gives an empty result.
std::vector<Ref<BaseVanityModel>> VanityService::GetBaseVanityModelsByParentId(
    int id, const Text& categoryOfParent) const {
    std::vector<Ref<BaseVanityModel>> models;
    if (categoryOfParent == "Tiles") models.assign(_cards.begin(), _cards.end());
    if (categoryOfParent == "Collections" || categoryOfParent == "UpgradeableCollections") {
        models.assign(_tiles.begin(), _tiles.end());
    }
    return Filter(std::move(models), [&](auto& model) { return model.ParentId == id; });
}

// Unlike GetTileModel, this returns a tile with exactly this key, so an earlier step of an
// upgradeable tile gets a model with its own look and not that of the current step. Such a model
// is made from the inventory when it is first needed and kept, so that later calls share it and
// its pictures.
Ref<VanityTileModel> VanityService::FindExactTile(const Text& key) {
    if (auto tile = FindByKey(_tiles, key)) return tile;
    auto object = Inventory().TryGetMetagameObject(key).As<MetagameTileObject>();
    if (!object) return nullptr;
    if (auto tile = FindByKey(_unlistedTiles, key)) {
        // The events reach only the listed models, so this one is brought up to date when it is
        // asked for. Its key is the same, so the bundle paths from its construction still fit.
        tile->Update(*object, false);
        return tile;
    }
    return _unlistedTiles.emplace_back(Make<VanityTileModel>(*object));
}

// Returns null only before the service is initialized or if even the default tile can't be found.
// An empty key gives the default tile without a warning, while an unknown key gives it with one.
Ref<VanityTileModel> VanityService::GetTileModelOrDefault(const Text& key) {
    if (!IsInitialized()) return nullptr;
    if (auto tile = FindExactTile(key)) return tile;
    auto defaultTile = FindExactTile(CommodityKeys::DEFAULT_TILE);
    if (key.Empty()) {
        if (!defaultTile) Log().Error("CommodityModel was NULL and we couldn't get the default tile");
    } else if (defaultTile) {
        Log()
            .WithDimension("commodity_key", key)
            .Warn("Loading the default tile because cannot find the vanity commodity");
    } else {
        // Neither the tile nor the default one was found, so the size of the inventory is reported
        // along with the key.
        auto entry =
            Log()
                .WithDimension("commodity_key", key)
                .WithDimension("metagame_inventory_size", int(Inventory().GetMetagameObjects().size()));
        // Read before the flag is cleared below, so the first report says that there was no
        // refresh yet, and later ones say that there was.
        LoggerExtension::ThrottledError(entry.WithDimension("inventory_was_refreshed", !_mayRefreshInventory),
            "Could not get a valid tile", key);
        if (std::exchange(_mayRefreshInventory, false)) _metagame->RefreshInventory();
    }
    return defaultTile;
}

// Example: a tile with the reason LEVEL and the required level 1 that is neither complete nor
// begun, nor featured, nor shown by a rule is left out. The same tile with the required level 5 is
// listed.
bool VanityService::IsTileAvailable(const VanityTileModel& tile) const {
    // A tile without a lock reason of its own has the reason LEVEL, even if no level unlocks it. Such a tile
    // needs one of the reasons below.
    if (tile.LockReason != MetagameLockReason::LEVEL || tile.LevelLockRequirement > 1) return true;
    if (tile.IsComplete() || tile.HasProgress()) return true;
    if (_featured.IsFeatured(tile) || tile.IsVisible()) return true;
    // The last possible reason applies only to upgradeable tiles, whose event may be running.
    auto* upgradeable = dynamic_cast<const UpgradeableTileModel*>(&tile);
    return upgradeable && upgradeable->IsEventActive();
}

void VanityService::LoadTile(const Text& key, const Text& assetContext, TileCallback look) {
    auto tile = GetTileModelOrDefault(key);
    if (!tile) return;
    // Takes a view only for the duration of the load, because Unload gives back the one that Load
    // counted. `look` isn't called if no config arrived, or if there is no tile at all.
    tile->Load(assetContext, [tile = Weak<VanityTileModel>(tile), look = std::move(look)] {
        if (tile->Config) look(tile->Icon, tile->Config->LobbyFX);
        tile->Unload();
    });
}

// The cards aren't walked separately, because each tile frees its own. A model that still has a
// view keeps its pictures.
void VanityService::FreeUnusedArt() {
    for (auto* tiles : {&_tiles, &_unlistedTiles}) {
        for (auto& tile : *tiles) tile->Free();
    }
    for (auto& frame : _frames) frame->Free();
}

// ---- The player's actions ----

void VanityService::Equip(const BaseVanityModel& model) {
    // Both events are built before the call to the profile, so they describe the model as it was
    // when the player chose it.
    const StateChangedEvent changed(model.CommodityKey, "equipped");
    const CosmeticChoiceEvent choice(model, "equipped");
    _profile->EquipVanity(changed.Key);
    // Other kinds of items are equipped without being reported.
    if (model.Template != VanityTemplate::TILE && model.Template != VanityTemplate::FRAME) return;
    Service<IDataEventService>()->Publish(changed);
    Service<IDataEventService>()->Publish(choice);
}

// The category alone decides what is taken off; `frame` only describes the choice in the event.
void VanityService::Unequip(const BaseVanityModel& frame) {
    _profile->UnequipVanity("AvatarFrames");
    Service<IDataEventService>()->Publish(CosmeticChoiceEvent(frame, "unequipped"));
}

// A model that isn't pending is answered with false at once, without a request. This is why
// LoadPlayerInventory can call it for all cards without checking them first.
void VanityService::Complete(const BaseVanityModel& model, Answer<bool> done) {
    if (model.State == PENDING_COMPLETION) {
        _metagame->Complete(model.CommodityKey, std::move(done));
    } else {
        done(false);
    }
}

// ---- The lobby ----

void VanityService::UpdateFeatured() {
    _featured.Update();
    NotifyFeaturedChanged();
}

// Seen cards no longer count towards the number in the lobby, so the counters are sent again. The
// featured content itself isn't worked out anew.
void VanityService::MarkFeaturedCollectionAsSeen(BaseVanityFeaturedModel& collection) {
    collection.MarkAsSeen();
    NotifyFeaturedChanged();
}

void VanityService::NotifyFeaturedChanged() {
    SendFooterPipEvent();
    VanityFeaturedUpdatedEvent::Raise(_featured.All());
}

// Applies a new player level to the models without waiting for updated objects. At level 12, a
// tile that needs level 10 is unlocked, and one that needs 15 stays locked.
void VanityService::UpdateLockedTiles() {
    for (auto& tile : _tiles) {
        // The requirement has to be above 0, because a tile that no level unlocks would otherwise
        // pass the comparison for any player.
        const bool byLevel = tile->State == LOCKED && tile->LockReason == MetagameLockReason::LEVEL &&
            tile->LevelLockRequirement > 0;
        if (byLevel && _profile->Self()->Level >= tile->LevelLockRequirement) tile->Unlock();
    }
    SendFooterPipEvent();
}

// Two tiles that can be collected and three unseen featured cards give 5. An upgradeable tile
// counts once, however many steps it has.
int VanityService::GetPipCount() const {
    const auto ready = std::ranges::count_if(_tiles, [](auto& tile) { return tile->IsReadyToComplete(); });
    const auto unseen = std::ranges::count_if(_featured.All(), [](auto& card) { return card->IsNew; });
    return int(ready + unseen);
}

// While albums are switched on, the counter on the lobby's tab belongs to them. The number of tiles that the
// player can collect is then shown by a badge.
void VanityService::SendFooterPipEvent() {
    const bool hasAlbums = Service<ICollectionsService>()->FeatureEnabled();
    if (!hasAlbums) LobbyFooterCounterChangeEvent::Raise(FooterTab::BOARDS, GetPipCount());
    const auto ready = std::ranges::count_if(_tiles, [](auto& tile) { return tile->IsReadyToComplete(); });
    // The 0 matters: it clears a badge that was set while albums were on.
    Service<LobbyBadgeService>()->SetBadge(NavigationViews::LOBBY_TILES, hasAlbums ? int(ready) : 0);
}

// Without the events lobby, the triggers are checked only while the tile screen is open and no
// navigation is under way, and open popups are removed first. With it, they are checked at once.
void VanityService::CheckFtue() {
    Service<INavigationService> navigation;
    if (!Service<IEventsLobbyService>()->FeatureEnabled()) {
        if (navigation->IsBusy() || navigation->Current()->View != NavigationViews::LOBBY_TILES) return;
        Service<IPopupsService>()->DestroyAllPopups();
    }
    Service<ITriggerService>()->CheckTriggers(FTUE_TRIGGERS, /*callback=*/nullptr, /*allowDynamic=*/false);
}

static void RegisterCosmeticServices() {
    CommonServiceFactory::Register<IVanityService, VanityService>();
    RegisterCharmsService();
}

// Counts in the inventory and not in the service's models, so tiles that LoadPlayerInventory
// leaves out because of their names are included.
static int CountTiles(std::initializer_list<MetagameObjectStatus> states) {
    auto tiles = Service<ILexaroProfileService>()->Self()->MetagameInventory->Get(MetagameObjectType::Tile);
    return int(std::ranges::count_if(
        tiles, [&](auto& tile) { return std::ranges::count(states, tile->Status()) > 0; }));
}

// The facts are functions, so the numbers are worked out when they are asked for and not at the
// start.
const Feature CosmeticsFeature{
    .parts = RegisterCosmetics,
    .services = RegisterCosmeticServices,
    .start = {{StartStage::LATE, Initialize<ICharmsService>}, {StartStage::LATE, Initialize<IVanityService>}},
    .facts = {{"UnclaimedTilesCount", [] { return CountTiles({PENDING_COMPLETION}); }},
        {"TilesCompleted", [] { return CountTiles({COMPLETED, OWNED}); }},
        {"FramesCollected", [] { return int(Service<IVanityService>()->GetOwnedFrames().size()); }},
        {"InactiveCharms", [] { return int(Service<ICharmsService>()->GetInactiveCharms().size()); }}},
};

}
