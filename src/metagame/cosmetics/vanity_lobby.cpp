// The lobby of cosmetics, used while albums are switched off. It shows the featured cards and below them the
// tiles. Each card can expand to show more.
#include "app/lobby/api/lobby_events.h"
#include "app/lobby/lobby_panel.h"
#include "base/json.h"
#include "education/api/ftue_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/expando.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/featured.h"
#include "metagame/cosmetics/vanity_views.h"
#include "modes/api/leagues_service.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

namespace {

using FeaturedCard = BaseVanityFeaturedModel;

// The defaults apply when the service has no such config: a single page of 10 tiles and no lists.
struct VanityLobbyConfig : DynamicConfigModel {
    Text FeaturedListings, ExcludedFeatures;  // lists such as "[{'Key': 'Tile.Jewels.Ruby'}, …]"
    int PageSize = 10, TotalToDisplay = 10;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(VanityLobbyConfig, FeaturedListings = 1, ExcludedFeatures = 2, PageSize = 3, TotalToDisplay = 4);
const ComponentKind<VanityLobbyConfig> lobbyKind{DynamicComponentType::VANITY_LOBBY_CONFIG};

// The handler covers the whole function. If the text can't be parsed or read, the failure is
// logged and the result is empty, even if some keys were read before. A bad list then costs only
// its own effect, and the lobby still opens.
std::vector<Text> ReadListingKeys(const Text& listings) try {
    std::vector<Text> keys;
    // An empty text means an empty list. Without this check it would go to the JSON parser.
    if (listings.Empty()) return keys;
    const Value parsed = ParseJson(listings.View());
    for (auto& listing : parsed.As<Value::List>()) keys.push_back(listing["Key"].ToText());
    return keys;
} catch (const Exception& failure) {
    Log::Error(failure);
    return {};
}

// True both before the tutorial starts and while it runs, so the tile it explains doesn't move
// away halfway through.
bool IsTutorialDue() {
    return Service<IFtueService>()->IsSequenceAvailable(FtueSequences::VANITY) ||
        Service<ITriggerService>()->FtueRunning();
}

// The steps depend on each other: the filter reads the priorities, the tutorial's tile is picked
// from what the filter leaves, and it moves to the front only after sorting, which would otherwise
// put it back.
IVanityService::Tiles ChooseTiles(const VanityLobbyConfig& config) {
    const auto featuredKeys = ReadListingKeys(config.FeaturedListings);
    const auto excludedKeys = ReadListingKeys(config.ExcludedFeatures);
    auto tiles = Service<IVanityService>()->GetAllTileModels();
    for (auto& tile : tiles) {
        // The first tile of the list has the highest priority. Tiles that aren't listed have the priority 0.
        tile->FeaturedPriority = tile->IsComplete()
            ? 0
            : int(featuredKeys.end() - std::ranges::find(featuredKeys, tile->CommodityKey));
    }
    std::erase_if(tiles, [&](auto& tile) {
        // Being listed or excluded doesn't remove a tile by itself. It only makes the tile's
        // visibility rules count, and other tiles stay whatever their rules say. An excluded tile
        // that is ready to complete also stays, unless it is listed as featured as well.
        const bool mayBeHidden = tile->FeaturedPriority > 0 ||
            (std::ranges::count(excludedKeys, tile->CommodityKey) && !tile->IsReadyToComplete());
        return tile->IsExpired || tile.template Is<UpgradeableTileModel>() ||
            (mayBeHidden && tile->HasVisibilityRules() && !tile->IsVisible());
    });
    // While the tutorial is due, a tile that the player has begun comes first: the tutorial explains it.
    const auto startedTile = std::ranges::find_if(tiles, [&](auto& tile) {
        // Listed tiles are passed over, so only progress on an unlisted tile makes it a candidate.
        // The search runs before sorting and takes the first match in the service's order.
        return tile->HasProgress() && !std::ranges::count(featuredKeys, tile->CommodityKey);
    });
    // Keeps the tile itself, since after sorting the iterator would point to whichever tile has
    // moved to that place.
    const Ref<VanityTileModel> tutorialTile =
        startedTile != tiles.end() && IsTutorialDue() ? *startedTile : nullptr;
    std::ranges::stable_sort(tiles, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    if (tutorialTile) {
        // Moves one tile to the front and shifts those before it by one. With C as the tutorial's
        // tile, A B C D becomes C A B D.
        std::rotate(tiles.begin(), std::ranges::find(tiles, tutorialTile),
            std::ranges::find(tiles, tutorialTile) + 1);
    }
    return tiles;
}

void ReportOpening(Text screen, Text entity, Text category) {
    ScreenInteractionEvent event;
    event.InteractionType = "IMPRESSION";
    event.InteractionCategory = "tiles";
    event.PreviousScreenName = "tile";
    event.ScreenName = std::move(screen);
    event.EntityID = std::move(entity);
    event.EntityCategory = std::move(category);
    Service<IDataEventService>()->Publish(event);
}

// `view` is the card's Expando or ExpandoLoader.
void OpenFeaturedCard(Ref<FeaturedCard> card, auto& view) {
    // Reported before the branch below, so cards with their own action are counted too, whether
    // they were opened by a tap or by a link.
    ReportOpening("Tile Collection Details", card->Name,
        card->IsTimeLimited() ? "tiles_liveops_card" : "tiles_collection_card");
    // A card with its own action doesn't expand, so its view stays as it is.
    if (card->OnTouch) return card->OnTouch();
    view.Expand();
}

// ---- The cards ----

// The content of a card, both collapsed and expanded. The other views in the content are bound to `_model`.
template <class M>
class CardContent : public ExpandoContent<M> {
protected:
    virtual void Open() = 0;  // called when the player taps the collapsed card

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _model, _open, _collapse);
        ExpandoContent<M>::Fields(binder);
    }
    void OnModelBind() override {
        ExpandoContent<M>::OnModelBind();
        // The base class depends on M, so its members are found only through this->.
        _model.Set(this->Model());
    }
    void OnModelUnBind() override {
        ExpandoContent<M>::OnModelUnBind();
        // Lets go of the old model, so that the views bound to it don't go on showing it.
        _model.Set(nullptr);
    }

private:
    Observable<Ref<M>> _model;
    Observable<Action<>> _open{[this] { Open(); }};
    Observable<Action<>> _collapse{[this] { this->_expando->Collapse(); }};
};

class VanityExpandoContentVM final : public CardContent<VanityTileModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _showProgressTile, _navigateToCreateGame);
        CardContent::Fields(binder);
    }
    void OnModelUpdate() override {
        CardContent::OnModelUpdate();
        // Progress is shown only while the tile can still be worked on, so neither a locked nor an
        // owned tile shows it.
        _showProgressTile.Set(Model()->State == MetagameObjectStatus::UNLOCKED && Model()->HasProgress());
    }
    void Open() override {
        Model()->VanityContextPlace = "Inventory";
        ReportOpening("tile individual detail", Concat(Model()->RefId), "tiles_individual_card");
        _expando->Expand();
    }
    static void OpenCreateGame() {
        // The lobby itself can be inside a popup, so popups are closed before the navigation
        // starts.
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_START_GAME_MODE_SELECTION);
    }

    Observable<bool> _showProgressTile;
    Observable<Action<>> _navigateToCreateGame{[] { OpenCreateGame(); }};
};

class FeaturedContentVM final : public CardContent<FeaturedCard> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _description, _background, _banner, _headerSp, _centralSp, _promotions,
            _isNew, _showLexaroMasterCurrency, _showTimer, _endDate, _onTimeOut, _tiles);
        CardContent::Fields(binder);
    }
    // Fills in what stays the same while the card is bound. OnModelUpdate handles the values that
    // may change later, because a card that stays featured keeps its model.
    void OnModelBind() override {
        CardContent::OnModelBind();
        const FeaturedCard& card = *Model();
        // Gives the views null for a missing asset, so they needn't check whether a config is
        // valid.
        auto assetOrNull = [](const AssetConfig& asset) {
            return asset.IsValid() ? Make<AssetConfig>(asset) : nullptr;
        };
        _name.Set(card.Name);
        _description.Set(card.Description);
        _background.Set(assetOrNull(card.BackgroundSpriteAsset));
        _banner.Set(assetOrNull(card.BannerAsset.IsValid() ? card.BannerAsset : card.BackgroundSpriteAsset));
        _headerSp.Set(assetOrNull(card.HeaderAsset));
        _centralSp.Set(assetOrNull(card.CentralAsset));
        _promotions.Clear(false);
        if (card.EventModel) _promotions.Add(card.EventModel);
        // Cleared even if there is no collection, so tiles of the previous card can't remain.
        _tiles.Clear(false);
        if (auto& collection = card.CollectionModel) {
            _tiles.AddRange(Service<IVanityService>()->GetBaseVanityModelsByParentId(
                collection->RefId, collection->CategoryKey));
        }
    }
    void OnModelUpdate() override {
        CardContent::OnModelUpdate();
        // The central image may become known only after binding. It is filled in once and then
        // left alone, so later updates don't load it again.
        if (!_centralSp.Value() && Model()->CentralAsset.IsValid()) {
            _centralSp.Set(Make<AssetConfig>(Model()->CentralAsset));
        }
        _isNew.Set(Model()->IsNew);
        _showLexaroMasterCurrency.Set(Model()->ShowLexaroCurrency);
        _showTimer.Set(Model()->IsTimeLimited());
        // The date is set only for limited cards. For others the old value remains, and _showTimer
        // tells the screen not to use it.
        if (_showTimer) _endDate.Set(Model()->EndDate);
    }
    void Open() override { OpenFeaturedCard(Model(), *_expando); }
    void OnStateChange(State state) override {
        CardContent::OnStateChange(state);
        // The card counts as seen as soon as it begins to expand, even if the player closes it at
        // once. The check of IsNew avoids telling the service again at each opening.
        if (state == State::EXPANDING && Model()->IsNew) {
            Service<IVanityService>()->MarkFeaturedCollectionAsSeen(*Model());
        }
    }
    void OnTimeOut() {
        // Read before Collapse, which changes the state.
        const bool wasOpen =
            _expando->CurrentState == State::EXPANDED || _expando->CurrentState == State::EXPANDING;
        _expando->Collapse();
        // Only a player who was looking at the card is told that it is over. A collapsed card just
        // raises the event below.
        if (wasOpen && Model()->ShowEventOverPopupOnTimeOut()) {
            Service<IPopupsService>()->OpenPopup(
                Make<PopupConfig>("FeaturedVanityExpiredPopupContent", "popups/meta.ab"));
        }
        VanityFeaturedExpiredEvent::Raise();
    }

    Observable<Text> _name, _description;
    Observable<Ref<AssetConfig>> _background, _banner, _headerSp, _centralSp;
    ObservableList<Ref<DynamicEventPromoModel>> _promotions{true};  // contains EventModel, if it is set
    Observable<bool> _isNew, _showLexaroMasterCurrency, _showTimer;
    Observable<std::optional<DateTime>> _endDate;
    ObservableList<Ref<BaseVanityModel>> _tiles{true};
    Observable<Action<>> _onTimeOut{{this, &FeaturedContentVM::OnTimeOut}};
};

// ---- The lobby ----

class VanityLobbyVM final : public ObservableBehaviour, public ILobbyPanel, public ILockable {
public:
    void OnNavigationShow() override {
        // Brings the state of the tasks up to date before CheckFtue looks at it.
        Service<IMetagameObjectService>()->Eval();
        _scrollPercent.Set(0, /*forceSet=*/true);
        CheckFtue();
    }
    void OnNavigationShowComplete() override {
        const auto previous = Service<INavigationService>()->Previous();
        ScreenInteractionEvent event;
        event.InteractionType = "TRANSITION";
        event.InteractionTrigger = "tiles_card_navigation";
        event.InteractionCategory = "tiles";
        // There may be no previous screen, in which case NONE is reported.
        event.PreviousScreenName = EnumName(previous ? previous->View : NavigationViews::NONE);
        event.ScreenName = "tile";
        Service<IDataEventService>()->Publish(event);
    }
    // Opens the card that a link asks for. If a matching card has no view at the moment, the
    // search goes on to the next match, and if none can be opened, nothing happens.
    void OnNavigationUpdated(const Ref<NavigationModel>& nav) override {
        if (nav->Id.Empty()) return;
        for (auto card : _featured) {
            if (!card->MatchesId(nav->Id)) continue;
            auto* view = _featured.GetView<ExpandoLoader<>>(card);
            if (view) return OpenFeaturedCard(card, *view);
        }
    }
    void OnNavigationHide() override {}

    // The lobby is locked while a card is expanded. Its lists don't change until the card has shrunk back.
    bool IsLocked() const override { return _isLocked; }
    void SetLock(bool isLocked) override { _isLocked = isLocked; }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _featured, _hasFeatured, _expandos, _equippedTile, _onCollection,
            _scrollPercent, _onBottomReached);
    }
    void OnStarted() override {
        // The handlers only set a flag, and OnLateTick does the work. Several events in one frame
        // therefore lead to a single update of the lists.
        auto markStale = [this](auto&) { _isStale = true; };
        _connections += DomainEvents::RegisterDomainEventHandler<VanityServiceUpdateEvent>(markStale);
        _connections += DomainEvents::RegisterDomainEventHandler<VanityExpiredEvent>(markStale);
        _connections += DomainEvents::RegisterDomainEventHandler<LeagueRolloverFinishedEvent>([this](auto&) {
            // An inactive lobby can skip this, since OnNavigationShow checks the tutorial anyway.
            if (IsActiveAndEnabled()) CheckFtue();
        });
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroEquippedEvent>(markStale);
        _connections += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([this](auto&) {
            // Called before the flag leads to an update, so that the new lists already take the
            // new level into account.
            _vanity->UpdateLockedTiles();
            _isStale = true;
        });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<VanityFeaturedUpdatedEvent>([this](auto& event) {
                _latestFeatured = event.FeaturedList;
                _isStale = true;
            });
        _connections += DomainEvents::RegisterDomainEventHandler<OnLobbyFooterSelect>([this](auto& event) {
            if (event.Tab == FooterTab::BOARDS) _scrollPercent.Set(0, /*forceSet=*/true);
        });
        // Comes after the handlers are registered, so that an event raised during the call isn't
        // missed.
        _vanity->UpdateFeatured();
    }
    void OnLateTick() override {
        // The flag stays set while a card is open or moving, so an update is only delayed and not
        // lost. It starts as true, which fills the lists for the first time.
        if (_isStale && !_isLocked && !IsCardCollapsing()) UpdateLists();
    }
    bool IsCardCollapsing() const {
        return std::ranges::any_of(
            node->GetInChildren<Expando>(), [](auto* card) { return card->IsTransitioning.Value(); });
    }
    void UpdateLists() {
        // Reset before the work starts, so a change reported in the meantime leads to another
        // update.
        _isStale = false;
        const auto configs = Service<IDynamicConfigService>()->GetAll(lobbyKind, false);
        const VanityLobbyConfig config = configs.empty() ? VanityLobbyConfig() : *configs[0];
        auto tiles = ChooseTiles(config);
        // With pages of 10 and a total of 25, the third page gives min(30, 25) = 25 tiles.
        const int tileCount = std::min(config.PageSize * _pageCount, config.TotalToDisplay);
        // The limits keep resize from adding null tiles when there are fewer than wanted, and turn
        // a negative number from the config into 0.
        tiles.resize(size_t(std::clamp(tileCount, 0, int(tiles.size()))));
        // Only full pages suggest that there is more. In the example above, 25 isn't 30, so paging
        // ends. If exactly 20 tiles exist, page two still sets the flag, and the next request adds
        // nothing and clears it.
        _hasMorePages = std::ssize(tiles) == config.PageSize * _pageCount;
        ReplaceChangedCards(_expandos, tiles);
        // Has to follow the replacement of the cards, because it renames the views of the new
        // list.
        if (IsTutorialDue()) NameRowNodes();

        std::ranges::stable_sort(_latestFeatured, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
        ReplaceChangedCards(_featured, _latestFeatured);
        _hasFeatured.Set(!_latestFeatured.empty());
        for (auto& tile : _vanity->GetAllTileModels()) {
            if (tile->IsEquipped) _equippedTile.Set(tile);
        }
    }
    // Replaces only the cards from the first difference on.
    template <class M>
    static void ReplaceChangedCards(ObservableList<Ref<M>>& list, const std::vector<Ref<M>>& cards) {
        // If the list holds A B C D and the new cards are A B X D, the count is 2: C and D are
        // removed, then X and D are added. A and B keep their views. Cards are the same only if
        // they are the same object.
        int sameCount = 0;
        while (sameCount < list.Count() && sameCount < std::ssize(cards) &&
            list[sameCount] == cards[size_t(sameCount)]) {
            ++sameCount;
        }
        list.RemoveMissing({cards.begin(), cards.begin() + sameCount}, false);
        list.AddRange({cards.begin() + sameCount, cards.end()});
    }
    // The tutorial finds the first card by the name of its node.
    void NameRowNodes() {
        for (auto tile : _expandos) {
            if (auto* row = _expandos.GetView<ExpandoLoader<>>(tile)) {
                // All rows are named again each time, so a row that is no longer first loses the
                // special name.
                row->node->name = tile == _expandos[0] ? "First_Expando" : "TileRow";
            }
        }
    }
    void ShowNextPage() {
        // The flag is cleared at once, so reaching the bottom repeatedly before the next update
        // adds just one page. UpdateLists sets it again if there may be more.
        if (std::exchange(_hasMorePages, false)) {
            ++_pageCount;
            _isStale = true;
        }
    }
    void CheckFtue() {
        // The state of the league is asked for only if the player has unlocked leagues.
        const bool isLeagueOver = !Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::LEAGUES) &&
            Service<ILeaguesService>()->State() == LeagueState::OVER;
        // The tutorial waits while a card is open or a league has ended. The event for the
        // finished rollover then leads to another check.
        if (!_isLocked && !isLeagueOver) _vanity->CheckFtue();
    }

    ObservableList<Ref<FeaturedCard>> _featured{true};
    ObservableList<Ref<VanityTileModel>> _expandos{true};
    Observable<bool> _hasFeatured;
    Observable<Ref<BaseVanityModel>> _equippedTile;
    Observable<float> _scrollPercent;
    Observable<Action<>> _onCollection{
        [] { Service<IPopupsService>()->OpenPopup(VanityPopups::Inventory(CollectionTabs::TILES)); }};
    Observable<Action<>> _onBottomReached{{this, &VanityLobbyVM::ShowNextPage}};

    FeaturedContent::Models _latestFeatured;
    int _pageCount = 1;
    bool _isLocked = false, _isStale = true, _hasMorePages = false;
    Service<IVanityService> _vanity;
    Connections _connections;
};

// Shows the lobby as a popup. It calls the lobby's navigation methods itself, and closes when the
// connection is lost or the player moves on to another panel.
class VanityLobbyPopupContent final : public PopupContent {
    void OnEnabled() override {
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
            // The check keeps a popup that is already closing from being closed a second time.
            if (!event.IsReachable() && !IsBeingClosed()) Cancel();
        });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& event) {
                using enum LobbyPanelNavigationEvent::NavigationState;
                if (event.State == NAVIGATION_COMPLETED && !IsBeingClosed()) Accept();
            });
        // An expanded card is drawn above all popups, so it collapses when another popup opens.
        _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([](auto& event) {
            if (event.Opening) Expando::CollapseAllExpandos();
        });
    }
    // OnEnabled registers the handlers anew each time, so without this they would run twice after
    // the popup is enabled again.
    void OnDisabled() override { _connections.Clear(); }
    void OnIntroComplete() override {
        // The popup's node must contain a VanityLobbyVM, since the result is used without a check
        // for null.
        auto& lobby = *node->GetFirstInChildren<VanityLobbyVM>();
        // Called in the order of a normal navigation: first the lobby is prepared, then the visit
        // is reported.
        lobby.OnNavigationShow();
        lobby.OnNavigationShowComplete();
    }

    Connections _connections;
};

}

Ref<PopupConfig> VanityPopups::Lobby() {
    return Make<PopupConfig>("VanityLobbyPopupContent", "lobby/vanity.ab");
}

void RegisterVanityLobby() {
    // Includes the views of single cards, which no code here creates by name.
    REGISTER_PARTS(FeaturedContentVM, VanityExpandoContentVM, VanityLobbyPopupContent, VanityLobbyVM);
}

}
