/*
 * Decides when the albums' data is loaded, and which popup opens for albums, packs and tiles. Init
 * connects the feature gate and the connectivity event to LoadIfNeeded, which starts InitData;
 * that routine sets a timer that calls LoadIfNeeded again. Popups are chosen by the feature's
 * state at the moment they are asked for. LobbyOpened and OfferFirstPack both offer the free first
 * pack and share a stored flag, so that the offer at home doesn't repeat one already seen.
 */
#include "metagame/collections/collections_service.h"

#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/records/settings.h"
#include "app/popups/api/interruptions.h"
#include "education/api/records/settings.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/records/collection_routes.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/register.h"
#include "metagame/collections/requests.h"
#include "metagame/progression/feature_popups.h"
#include "platform/network/api/network_events.h"
#include "platform/services/user_service.h"

namespace Lexaro {

CollectionsService& Collections() {
    return *CommonServiceFactory::GetService<CollectionsService>();
}

// ---- Starting and loading ----

void CollectionsService::Init() {
    ClearPlayerData();
    _featureGate = std::make_unique<FeatureEnabledHelper>(
        FeatureGate{.IsOn = Settings::CollectionsEnabled, .Name = "collections", .Lock = FeatureLocks::META});
    // Runs when the feature is switched off, too. LoadIfNeeded checks the state itself, so nothing
    // is loaded then.
    _connections += _featureGate->EnabledStateChanged.Connect([this](bool enabled) {
        DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::META, enabled});
        LoadIfNeeded();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        if (e.IsOnline) LoadIfNeeded();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& e) {
        if (e.View == NavigationViews::LOBBY_TILES) {
            Analytics.TrackOpenCollectionsLobby("collection_footer_tab", "footer");
        }
    });
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::TILES_LOBBY, Weak(this));
    // Comes after the handler above is connected, so that the first notification reaches it and
    // can start the loading.
    _featureGate->RefreshAndNotify();
}

// Loads everything at the start, after a failure, and when the running album has ended.
void CollectionsService::LoadIfNeeded() {
    // Ftue and _packMania aren't checked, so missing data in them alone doesn't cause another
    // load.
    const bool hasAll = Packs->IsInitialized() && Gacha->IsInitialized() && MasterGacha->IsInitialized();
    // Empty before the albums have loaded and also when no album is running. In both cases a load
    // is due.
    const bool isCurrent = !Albums->Model->GetAlbums(AlbumsFilter::FEATURED).empty();
    if (FeatureEnabled() && !_loadRoutine.IsRunning() && !(hasAll && isCurrent)) {
        _loadRoutine = _routines.Start(InitData());
    }
}

Routine CollectionsService::InitData() {
    // Must be read before Packs->Load below, which can change it. On a later load, such as at the
    // end of an album, it is false, and no packs are sent to the inbox.
    const bool isFirstTime = !Packs->IsInitialized();
    // These three are started but not awaited, because nothing below reads their results.
    _routines.Start(Gacha->Load());
    _routines.Start(MasterGacha->Load(Albums.Get()));
    _routines.Start(_packMania->Load());
    co_await Albums->Load();
    // Packs->Load needs the albums' model. If the first load ends here, Packs stays uninitialized,
    // so the next LoadIfNeeded tries again.
    if (!Albums->IsInitialized()) co_return;
    co_await Packs->Load(Albums->Model);
    // With 3600 seconds left, the timer fires after 3602. It only calls LoadIfNeeded, which then
    // loads if the ended album is no longer among the featured ones.
    if (const auto runningAlbums = Albums->Model->GetAlbums(AlbumsFilter::FEATURED); !runningAlbums.empty()) {
        // After the end of the running album, packs contain the cards of the next one. Two seconds are added
        // to be past the end for certain.
        _albumEndTimer = TickerTimeout(
            runningAlbums[0]->TimerModel->SecondsBeforeExpiration() + 2, [this] { LoadIfNeeded(); });
    }
    co_await Ftue->Load();
    // At the start, packs that the player hasn't opened yet go to the inbox. They stay where they are while
    // the free pack is available, because the server will open them together with it.
    if (isFirstTime && Packs->IsInitialized() && !Ftue->HasFreePack()) {
        SendPacksToInbox(Api::SendPendingPacksToInbox());
    }
    if (!Settings::CollectionsDownloadActiveAssets()) co_return;
    for (auto& image : Albums->GetPlayerCurrentlyActiveAssets()) {
        _connections += Service<IAssetService>()->LoadTextureFromUrl(*image, [](auto&) {});
    }
}

// ---- The lobby ----

bool CollectionsService::GetIsConfigEnabled() const {
    // Tells only what the setting says. It is also true while the player hasn't unlocked the
    // albums, when FeatureEnabled() is false.
    return Settings::CollectionsEnabled();
}

FeatureAccessPointLocation CollectionsService::GetFeatureAccessPointLocation() const {
    return Settings::FeatureAccessPoint("META");
}

// The link to TILES_LOBBY calls this in a lambda, so the setting is read when the link is resolved
// and not at registration.
NavigationViews CollectionsService::GetLobbyNavigationView() const {
    return GetFeatureAccessPointLocation() == FeatureAccessPointLocation::FOOTER
        ? NavigationViews::LOBBY_TILES
        : NavigationViews::POPUP_LOBBY_TILES;
}

AssetConfig CollectionsService::GetLobbyAssetConfig() const {
    return GetIsConfigEnabled() ? AssetConfig("CollectionsLobbyPanel", "lobby/collections2.ab")
                                : AssetConfig("VanityLobby", "lobby/vanity.ab");
}

Ref<PopupConfig> CollectionsService::GetVanityPopupConfig() {
    // The lock is tested first: a player who hasn't unlocked the albums sees the notice about it,
    // and not the vanity lobby that the next condition would choose.
    if (_featureGate && _featureGate->FeatureLocked()) {
        return LockedFeaturePopupContent::ConfigFor(FeatureLocks::META);
    }
    if (!FeatureEnabled()) return VanityPopups::Lobby();
    // Asking for the config counts as opening the lobby, so this method should be called only when
    // the popup is about to open.
    Analytics.TrackOpenCollectionsLobby("collection_header_tab", "header");
    return CollectionsPopups::Lobby();
}

Ref<PopupConfig> CollectionsService::GetInventoryPopupConfig(CollectionTabs defaultTab) const {
    if (!FeatureEnabled()) return VanityPopups::Inventory(defaultTab);
    std::map<Text, Text> albumNames;
    for (auto& album : Albums->Model->Albums) {
        // Maps each tile of an album's set to that album's name. If a tile belongs to two albums,
        // the later one in the list wins.
        for (auto& tile : album->Dto->AssociatedTileSet) albumNames[tile] = album->Name();
    }
    return VanityPopups::CollectionsInventory(std::move(albumNames), defaultTab);
}

int CollectionsService::GetLobbyPipCount() const {
    return GetIsConfigEnabled() ? Albums->GetHomeLobbyPipNumber() : Service<IVanityService>()->GetPipCount();
}

// Set when the offer opens, from the lobby or from home. Only OfferFirstPack reads it; the lobby
// goes by ShouldRunFtue() and offers the pack again at the next opening.
static Text FirstPackOfferedKey() {
    return PlayerKey("collections-first-pack-offered");
}

void CollectionsService::LobbyOpened() {
    LoadIfNeeded();
    // Returns before the albums are marked as seen. That and the tutorial follow through
    // OnLobbyUncovered, once the pack has been taken.
    if (ShouldRunFtue()) {
        PlayerPrefsProxy::PutBool(FirstPackOfferedKey(), true);
        return CollectionsPopups::OpenFirstPack();
    }
    Albums->AddSeenAlbums();
    // LoadIfNeeded above only starts a routine, so the albums may still be missing here.
    if (Albums->IsInitialized()) TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_LOBBY_FTUE);
    if (HasEnoughMasterCoins()) Analytics.TrackShowGetTileFromLobby();
}

// The offer doesn't come when the player has just started the game and wants to see the running games, or
// comes from a match and may want to go to the next one. If the player closes the offer, the pack is still
// available in the lobby of the albums.
void CollectionsService::OfferFirstPack() {
    const bool comesFromMatch = Service<INavigationService>()->Previous()->Route == NavigationRoute::GAME;
    // Has a statement of its own so that a visit that comes from a match also counts as the first.
    // Behind comesFromMatch in the condition below, the exchange would be skipped.
    const bool isFirstVisit = !std::exchange(_hasBeenHome, true);
    if (isFirstVisit || comesFromMatch) return;
    if (!ShouldRunFtue() || !Settings::TutorialsEnabled()) return;
    _routines.Start(OnceQuietAtHome([this] {
        // In the meantime, the player may have seen the offer in the lobby of the albums.
        if (PlayerPrefsProxy::GetBool(FirstPackOfferedKey()) || !ShouldRunFtue()) return;
        // Stored before the popup opens, so closing it without taking the pack doesn't bring this
        // offer back.
        PlayerPrefsProxy::PutBool(FirstPackOfferedKey(), true);
        CollectionsPopups::OpenFirstPack();
    }));
}

// ---- Packs ----

void CollectionsService::OpenCardPack(const std::vector<Ref<HarbixRewardModel>>& packs, CardPackOpening how,
    Answer<HarbixResponse<>> callback) {
    // Maps prize boxes to the packs they contain. Rewards without a box, or whose pack can't be
    // opened, are left out: of three rewards with one lacking its box id, two are opened.
    OwnedPacks ownedPacks;
    for (auto& pack : packs) {
        if (!pack->PrizeBoxId.Empty() && CanOpenCardPack(pack->CommodityKey)) {
            ownedPacks.Set(pack->PrizeBoxId, Packs->GetCardPackByCommodity(pack->CommodityKey));
        }
    }
    // The callback must be answered on this path, too, because no popup takes it over.
    if (ownedPacks.Empty()) {
        Log().Warn("Tried to claim CardPacks but the list is null or empty.");
        return callback(HarbixDataState::ERROR);
    }
    Service<ILoadingScreenService>()->CancelLoading();
    CollectionsPopups::OpenCardPacks(
        Make<OpenCardPackController>(std::move(ownedPacks), how, Albums), std::move(callback));
}

// The pack is also unknown before Packs has loaded, for example while the albums are locked. Then
// the locked notice opens in place of the odds.
void CollectionsService::ShowCardpackContent(const Text& commodityKey) {
    if (auto pack = Packs->GetCardPackByCommodity(commodityKey)) return CollectionsPopups::OpenOdds(pack);
    Log().WithDimension("commodity", commodityKey).Warn("Couldn't find CardPack commodity");
    Service<IPopupsService>()->OpenPopup(LockedFeaturePopupContent::ConfigFor(FeatureLocks::META));
}

// ---- Coins and tiles ----

Ref<CompressedImageDto> CollectionsService::GetThemedCoinAsset(const Text& commodityKey) const {
    auto album =
        Albums->Model->FindAlbum([&](auto& it) { return it.ThemedCoinCommodityKey == commodityKey; });
    return album ? album->Dto->ThemedCoinIconImage : nullptr;
}

void CollectionsService::OpenCollectionsVanityDetailsPopup(const Ref<BaseVanityModel>& model) {
    if (!model) return;
    if (model->Type == MetagameObjectType::Tile) Analytics.TrackVanityDetail(*model);
    const auto album = FeatureEnabled() ? Albums->Model->FindAlbumByReward(model->CommodityKey) : nullptr;
    if (album) {
        CollectionsPopups::OpenDetails(album, model);
    } else {
        Service<IPopupsService>()->OpenPopup(VanityPopups::Details(model));
    }
}

// ---- Registration ----

static void RegisterCollections() {
    REGISTER_PARTS(CollectionsPopupContent);
    RegisterAlbumViews();
    RegisterDetailViews();
    RegisterPackViews();
    RegisterGachaViews();
    RegisterPackManiaViews();
}

static void RegisterCollectionsService() {
    // One object is registered under both types, so Collections() and the users of the interface
    // share its data.
    const auto service = Make<CollectionsService>();
    CommonServiceFactory::Register<CollectionsService>(service);
    CommonServiceFactory::Register<ICollectionsService>(service);
    Service<GlobalPopupManager> router;
    using enum NavigationViews;
    for (auto view : {POPUP_LOBBY_TILES, POPUP_LOBBY_COLLECTIONS}) {
        // The config is chosen when the popup is requested, because the gate can change after
        // registration.
        router->AddPopup(view, [](auto&) { return Collections().GetVanityPopupConfig(); });
    }
    router->AddPopup(POPUP_VANITY_TILES_INVENTORY,
        [](auto&) { return Collections().GetInventoryPopupConfig(CollectionTabs::TILES); });
    router->AddPopup(POPUP_VANITY_FRAMES_INVENTORY,
        [](auto&) { return Collections().GetInventoryPopupConfig(CollectionTabs::FRAMES); });
}

const Feature CollectionsFeature{
    .parts = RegisterCollections,
    .services = RegisterCollectionsService,
    .popups =
        [] {
            Service<IDynamicContentRuleService>()->RegisterGamePopup(
                "VureDuvidInfoPopupContent", VureDuvidController::MakeInfoPopup());
        },
    .start = {{StartStage::LATE, Initialize<ICollectionsService>}},
    .links = {{.route = TopLevelRoute::TILES_LOBBY,
                  .find =
                      [](auto&, auto&) {
                          return Make<NavigationModel>(Collections().GetLobbyNavigationView(), "");
                      }},
        {TopLevelRoute::TILES_INVENTORY, NavigationViews::POPUP_VANITY_TILES_INVENTORY},
        {TopLevelRoute::FRAMES_INVENTORY, NavigationViews::POPUP_VANITY_FRAMES_INVENTORY},
        {.route = TopLevelRoute::BOARD_LOBBY,
            .view = NavigationViews::POPUP_LOBBY_TILES,
            .argument = Link::READ},
        {.route = TopLevelRoute::BOARD_DETAIL_LOBBY,
            .view = NavigationViews::POPUP_BOARD_DETAILS,
            .argument = Link::TAKEN}},
};

}
