// The popups that list all tiles and frames, in rows of cards.
#include "base/culture.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/inventory_order.h"
#include "metagame/cosmetics/vanity_views.h"

namespace Lexaro {

using enum MetagameObjectStatus;

// ---- The order ----

void Sort(VanityItems& items, VanitySort sort, const std::map<Text, Text>& albumNamesByTile) {
    // Each call is a stable sort, so items with equal keys stay in the order that the previous
    // call gave them.
    auto sortBy = [&](auto key) {
        std::ranges::stable_sort(items, {}, [&](auto& item) { return key(*item); });
    };
    const Culture& culture = Culture::Current();
    // Sorting by name comes first, and the sort by the chosen key then keeps this order among
    // equal items. Done the other way round, the name would override the chosen order.
    sortBy([&](auto& item) { return culture.SortKey(item.Name); });
    switch (sort) {
        case VanitySort::NAME: return;
        case VanitySort::RARITY:
            // The minus signs put the highest rarity first, and MaxRarity counts before Rarity. An
            // item with the values 3 and 1 gets (-3, -1) and comes before one with 2 and 2, which
            // gets (-2, -2).
            return sortBy([](auto& item) { return std::pair(-int(item.MaxRarity), -int(item.Rarity)); });
        case VanitySort::EARNED_DATE: return sortBy([](auto& item) { return item.EarnedDate; });
        case VanitySort::REQUIRED_LEVEL: return sortBy([](auto& item) { return item.LevelLockRequirement; });
        // Negated, so the latest start date comes first.
        case VanitySort::RECENTLY_FEATURED: return sortBy([](auto& item) { return -item.DateStart.Ticks(); });
        case VanitySort::COLLECTIONS_NAME:
            return sortBy([&](auto& item) {
                // Tiles that are in no album come last.
                auto album = albumNamesByTile.find(item.CommodityKey);
                // False sorts before true, so the first half of the pair separates tiles with an
                // album from those without. Tiles of the same album get equal keys and stay sorted
                // by name.
                return album == albumNamesByTile.end() ? std::pair(true, std::string())
                                                       : std::pair(false, culture.SortKey(album->second));
            });
    }
}

void SortByState(VanityItems& items) {
    // False sorts before true, so each condition is negated to bring the items that meet it to the
    // front. The number of parts counts before the lock state: a locked item with 5 parts (-5)
    // comes before an unlocked one with 3 (-3). Owned items all get 0 here, so apart from the
    // equipped one they keep the order in which they came.
    std::ranges::stable_sort(items, {}, [](auto& item) {
        const bool isOwned = item->State == OWNED;
        return std::tuple(item->State != PENDING_COMPLETION, !isOwned, !item->IsEquipped,
            isOwned ? 0 : -item->PartsCollected, item->State != UNLOCKED, item->State != LOCKED);
    });
}

namespace {

// ---- Rows ----

struct VanityRow : Object {
    VanityItems Items;
};

class VanityRowVM final : public ViewModel<VanityRow> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _items);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The items are added to what the list holds, so it has to be empty at this point.
        // OnModelUnBind sees to that when the view moves on to another row.
        _items.AddRange(Model()->Items);
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        _items.Clear(false);
    }

    ObservableList<Ref<BaseVanityModel>> _items{true};
};

// Turns a flat list of items into rows for the screen. Derived classes choose and sort the items
// and then call ShowItems, which replaces all rows at once.
class VanityGrid : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rows, _scrollPercent, _isEmpty);
        PopupContent::Fields(binder);
    }
    void ShowItems(const VanityItems& items) {
        constexpr size_t ItemsPerRow = 4;
        _rows.Clear();
        for (size_t first = 0; first < items.size(); first += ItemsPerRow) {
            auto row = Make<VanityRow>();
            // The minimum keeps the last row inside the list. With 10 items, the rows start at 0,
            // 4 and 8 and get 4, 4 and 2 items.
            std::ranges::copy(std::span(items).subspan(first, std::min(ItemsPerRow, items.size() - first)),
                std::back_inserter(row->Items));
            _rows.Add(row);
        }
        // An empty list produces no rows at all, so the screen learns of it through this flag.
        _isEmpty.Set(items.empty());
        // Every new list starts from the beginning, also after a change of tab, filter or order.
        _scrollPercent.Set(0, /*forceSet=*/true);
    }

private:
    ObservableList<Ref<VanityRow>> _rows;
    Observable<float> _scrollPercent;
    Observable<bool> _isEmpty;
};

// Sorts the list inside its own config. CoinTiles made that list as a separate vector, so the
// caller's tiles keep their order.
class CollectionsLexaroCoinsTilesContent final : public VanityGrid {
public:
    struct Config : PopupConfig {
        using PopupConfig::PopupConfig;
        VanityItems Tiles;
    };
    void ProcessConfig() override {
        VanityGrid::ProcessConfig();
        Sort(ConfigAs<Config>().Tiles, VanitySort::RECENTLY_FEATURED);
        ShowItems(ConfigAs<Config>().Tiles);
    }
};

// ---- The inventories ----

// The base of both inventories: a popup with two tabs, a count, a filter and a sort order.
class VanityInventory : public VanityGrid {
public:
    // Shared by both inventories, so the base can read the tab whichever of them is open.
    // AlbumNamesByTile maps a tile's CommodityKey to the name of its album. It is used only for
    // sorting by collection name, and stays empty when the config comes from Inventory.
    struct Config : PopupConfig {
        using PopupConfig::PopupConfig;
        CollectionTabs DefaultTab{};
        std::map<Text, Text> AlbumNamesByTile;
    };

protected:
    // All items of the tab. The count tells how many of them the player owns.
    virtual VanityItems TabItems() const;
    // Returns the items to show, filtered and sorted. Afterwards, _vanitySort contains the order.
    virtual VanityItems FilterAndSort(VanityItems items) = 0;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _selectedTab, _selectTilesTab, _selectFramesTab, _count, _equippedVanity,
            _hasEquipped, _isFiltered, _toggleFilter, _vanitySort);
        VanityGrid::Fields(binder);
    }
    void ProcessConfig() override {
        VanityGrid::ProcessConfig();
        // The player's last games may have completed a task.
        Service<IMetagameObjectService>()->Eval();
        _selectedTab.Set(ConfigAs<Config>().DefaultTab);
        // These events refresh only the header. Equipping an item therefore doesn't rebuild the
        // rows, which would move cards about and reset the scroll position under the player's
        // finger.
        _connections +=
            DomainEvents::RegisterDomainEventHandler<LexaroEquippedEvent>([this](auto&) { RefreshHeader(); });
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroUnequippedEvent>(
            [this](auto&) { RefreshHeader(); });
        _connections += DomainEvents::RegisterDomainEventHandler<VanityServiceUpdateEvent>(
            [this](auto&) { RefreshHeader(); });
        // Comes after Eval and after the tab is set, since both decide which items and states are
        // shown.
        Refresh();
    }
    void Refresh() {
        RefreshHeader();
        ShowItems(FilterAndSort(TabItems()));
    }
    bool IsTilesTab() const { return _selectedTab == CollectionTabs::TILES; }

    Observable<bool> _isFiltered;
    Observable<VanitySort> _vanitySort;

private:
    void SelectTab(CollectionTabs tab) {
        // Without this check, a tap on the current tab would rebuild the rows and scroll back for
        // nothing.
        if (tab == _selectedTab) return;
        _selectedTab.Set(tab);
        Refresh();
    }
    void RefreshHeader() {
        const VanityItems items = TabItems();
        // Gives a text such as "12/40". Both numbers come from TabItems, so a filter changes them
        // only if it is applied there. VanityPopupContent does so for tiles, while
        // CollectionsInventoryContent filters later and leaves the count as it is.
        _count.Set(Concat(
            std::ranges::count(items, OWNED, [](auto& item) { return item->State; }), "/", items.size()));
        const auto equippedItem = std::ranges::find_if(items, [](auto& item) { return item->IsEquipped; });
        _hasEquipped.Set(equippedItem != items.end());
        // Null when no item of the tab is equipped. The flag above tells the screen the same
        // without a look at the model.
        _equippedVanity.Set(equippedItem != items.end() ? *equippedItem : nullptr);
    }

    Observable<CollectionTabs> _selectedTab;
    Observable<Text> _count;
    Observable<Ref<BaseVanityModel>> _equippedVanity;
    Observable<bool> _hasEquipped;
    Observable<Action<>> _selectTilesTab{[this] { SelectTab(CollectionTabs::TILES); }};
    Observable<Action<>> _selectFramesTab{[this] { SelectTab(CollectionTabs::FRAMES); }};
    Observable<Action<>> _toggleFilter{[this] {
        _isFiltered.Set(!_isFiltered);
        Refresh();
    }};
    Connections _connections;
};

// Copies the references into a new vector of the base type. The caller can sort or filter it
// freely, but the models themselves are shared.
VanityItems ToVanityItems(const auto& models) {
    return {models.begin(), models.end()};
}

VanityItems VanityInventory::TabItems() const {
    Service<IVanityService> vanity;
    return IsTilesTab() ? ToVanityItems(vanity->GetAllTileModels()) : ToVanityItems(vanity->GetFrames(false));
}

// The inventory while albums are switched off. Only tiles can be filtered and sorted. The filter hides tiles
// that the player neither has nor can work towards.
class VanityPopupContent final : public VanityInventory {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _sort);
        VanityInventory::Fields(binder);
    }
    void OnCreated() override {
        VanityInventory::OnCreated();
        // This inventory opens with the filter on, so the player first sees only the available
        // tiles.
        _isFiltered.Set(true);
    }
    VanityItems TabItems() const override {
        // The filter works by asking the service for a different list, so the header's count
        // follows it too. Frames come from the base class and ignore the filter.
        return IsTilesTab() && _isFiltered
            ? ToVanityItems(Service<IVanityService>()->GetAvailableTilesModels())
            : VanityInventory::TabItems();
    }
    VanityItems FilterAndSort(VanityItems items) override {
        // Frames have a fixed order here, and the order that was chosen for tiles stays untouched
        // for the return to their tab.
        Sort(items, IsTilesTab() ? _vanitySort.Value() : VanitySort::REQUIRED_LEVEL);
        // Comes second and is stable, so the state matters most and the order from Sort decides
        // only between items of equal state.
        SortByState(items);
        return items;
    }
    // The button goes through the orders from NAME to REQUIRED_LEVEL, and then begins again.
    void ChangeSorting() {
        // Adding 1 relies on the enum's sequence: RARITY is 1 and leads to EARNED_DATE, which is
        // 2. After REQUIRED_LEVEL it wraps to NAME, so the values behind it are never reached. A
        // new value in the middle of the enum would join this cycle.
        _vanitySort.Set(_vanitySort == VanitySort::REQUIRED_LEVEL ? VanitySort::NAME
                                                                  : VanitySort(int(_vanitySort.Value()) + 1));
        Refresh();
    }

    Observable<Action<>> _sort{{this, &VanityPopupContent::ChangeSorting}};
};

// The inventory while albums are switched on. Each tab has its own sort order. The filter hides what the
// player doesn't own.
class CollectionsInventoryContent final : public VanityInventory {
    struct Order {
        VanitySort sort;
        bool isInverse = false;
    };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _showSortingDropdown, _onToggleSortingDropdown, _onVanitySortChanged,
            _isInverse, _onToggleSortingType);
        VanityInventory::Fields(binder);
    }
    // Returns a reference, so that the buttons below change the stored order of the visible tab.
    // The other tab keeps its own.
    Order& CurrentOrder() { return IsTilesTab() ? _tilesOrder : _framesOrder; }
    VanityItems FilterAndSort(VanityItems items) override {
        const Order order = CurrentOrder();
        // The screen is bound to these observables and not to the two Order fields, so they are
        // updated on every refresh, including the one after a change of tab.
        _vanitySort.Set(order.sort);
        _isInverse.Set(order.isInverse);
        // Every refresh closes the dropdown, which is also how it closes once the player has
        // picked an order.
        _showSortingDropdown.Set(false);
        if (_isFiltered) std::erase_if(items, [](auto& item) { return item->State != OWNED; });
        Sort(items, order.sort, ConfigAs<Config>().AlbumNamesByTile);
        // Reverses the whole list, including the names among equal items. Sorted by collection
        // name, tiles without an album then come first instead of last.
        if (order.isInverse) std::ranges::reverse(items);
        return items;
    }

    Order _tilesOrder{VanitySort::NAME};
    Order _framesOrder{VanitySort::RECENTLY_FEATURED};
    Observable<bool> _showSortingDropdown, _isInverse;
    Observable<Action<>> _onToggleSortingDropdown{
        [this] { _showSortingDropdown.Set(!_showSortingDropdown); }};
    Observable<Action<VanitySort>> _onVanitySortChanged{[this](VanitySort sort) {
        // Leaves isInverse alone, so a newly chosen order keeps the direction of the one before.
        CurrentOrder().sort = sort;
        Refresh();
    }};
    Observable<Action<>> _onToggleSortingType{[this] {
        CurrentOrder().isInverse = !CurrentOrder().isInverse;
        Refresh();
    }};
};

Ref<PopupContentAnalyticsModel> MakeInventoryAnalytics(const Text& name) {
    return Make<PopupContentAnalyticsModel>(name, name, UIScreenType::Screen, "inventory", "", "");
}

}

Ref<PopupConfig> VanityPopups::Inventory(CollectionTabs defaultTab) {
    // The config has to be of this type even though nothing but the tab is set, because
    // ProcessConfig reads it through ConfigAs<Config>.
    auto config = Make<VanityInventory::Config>("VanityPopupContent", "lobby/vanity.ab");
    config->DefaultTab = defaultTab;
    return config;
}

Ref<PopupConfig> VanityPopups::CollectionsInventory(
    std::map<Text, Text> albumNamesByTile, CollectionTabs defaultTab) {
    auto config = Make<VanityInventory::Config>("CollectionsInventoryContent", "lobby/collections2.ab");
    config->DefaultTab = defaultTab;
    config->AlbumNamesByTile = std::move(albumNamesByTile);
    // The name depends on the tab that opens first and doesn't change when the player switches
    // tabs.
    config->PopupContentAnalyticsModel =
        MakeInventoryAnalytics(defaultTab == CollectionTabs::TILES ? "tile_inventory" : "frame_inventory");
    return config;
}

Ref<PopupConfig> VanityPopups::CoinTiles(std::vector<Ref<VanityTileModel>> tiles) {
    auto config =
        Make<CollectionsLexaroCoinsTilesContent::Config>("LexaroCollectionsTiles", "lobby/collections2.ab");
    config->Tiles = ToVanityItems(tiles);
    config->PopupContentAnalyticsModel = MakeInventoryAnalytics("past_collections_get_tile");
    return config;
}

// The classes are in an unnamed namespace, so no other source file can name them to register them.
void RegisterVanityInventories() {
    REGISTER_PARTS(
        CollectionsInventoryContent, CollectionsLexaroCoinsTilesContent, VanityPopupContent, VanityRowVM);
}

}
