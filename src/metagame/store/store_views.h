// The views of the lobby's store: a list of sections, each with its offers.
#pragma once
#include "app/lobby/lobby_panel.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "metagame/store/store_models.h"

namespace Engine {
class ScrollRect;
}

namespace Lexaro {

class StoreItemVM final : public ViewModel<StoreItemModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void Purchase();

    ObserverOf<ObservableValue> _dataSource;  // the offer, if this view isn't in a list
    Observable<Text> _name, _badge, _description, _medals, _commodityKey, _creditAmount,
        _originalCreditAmount, _costAmount;
    Observable<Ref<AssetConfig>> _assetConfig, _costAssetConfig, _bg, _medal;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true}, _gifts{/*disableSorting=*/true};
    Observable<ProductState> _state;
    Observable<DateTime> _availableAgain;
    Observable<bool> _hasBadge, _hasCostIcon, _isForOneVideo, _isPrizeBox, _hasDescription,
        _showLexaroMasterCurrency;
    Observable<Action<>> _buyAction{{this, &StoreItemVM::Purchase}};
    Connection _themeConnection;
};

// Tells whether the player already has a cosmetic that is part of a bundle.
class VanityStoreVM final : public ViewModel<HarbixRewardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isVanityOwned);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override;

    Observable<bool> _isVanityOwned;
};

// A row of offers in a section.
struct StoreRowModel : ModelBase, IViewTemplateModel {
    std::vector<Ref<StoreItemModel>> Items;
    bool IsAlone = false;  // the section has only one offer, which may fill the whole width
    int ViewTemplateValue() const override { return IsAlone; }
};

class StoreRowVM final : public ViewModel<StoreRowModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _items);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override;

    ObservableList<Ref<StoreItemModel>> _items{/*disableSorting=*/true};
};

// A section. Its node is active only while the section has offers to show.
class StoreSectionVM : public ViewModel<StoreSectionModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    // Called when the state of an offer may have changed. Builds the rows only if other offers are shown now.
    void UpdateItems();
    void RebuildItems() {
        _shownItems.clear();
        UpdateItems();
    }
    virtual bool IsShown(const StoreItemModel& item) const {
        return !item.IsInHiddenState() && !Model()->IsExpired();
    }
    virtual void GenerateElements(const std::vector<Ref<StoreItemModel>>& shownItems);

private:
    void OnModelBind() override;
    void LoadConfig(const AssetConfig& theme);

    int _columns = 1;
    Observable<Text> _header;
    Observable<LocalizableString> _timeLimitedText;
    Observable<Ref<AssetConfig>> _headerBG, _backBg;
    Observable<bool> _isTimeLimited, _hasTheme;
    Connection _themeConnection;
    Observable<DateTime> _endTime;
    ObservableList<Ref<StoreRowModel>> _rows{/*disableSorting=*/true};
    std::vector<Ref<StoreItemModel>> _shownItems;
    Connections _connections;
};

class StoreListVM final : public ObservableBehaviour, public ILobbyPanel, public IStoreItemBuyer {
public:
    enum class ListState : int32_t { LOADING, READY, EMPTY };

    static void Describe(PartFields& f);
    // Scrolls to the storefront that the model's id names, or to the top.
    void OnNavigationUpdated(const Ref<NavigationModel>& nav) override;
    void OnNavigationShow() override {}
    void OnNavigationShowComplete() override {}
    void OnNavigationHide() override;
    void Purchase(const Ref<StoreItemModel>& item) override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override { _connections.Clear(); }
    void OnLateTick() override;
    void RefreshStore();
    void OnProducts(const OrderedMap<Text, ILexaroPurchaseService::Products>& products);
    void ReloadAfterSectionEnd();
    Routine ScrollToDeepLink();

    Weak<ScrollRect> _scrollRect;
    ObservableList<Ref<StoreSectionModel>> _sections{/*disableSorting=*/true};
    Observable<ListState> _state;
    // The colours behind the store. They change smoothly to those of the first and the last section in view.
    Observable<Color> _topColor{Color{0, 0, 0, 0}}, _bottomColor{Color{0, 0, 0, 0}};
    Observable<Action<>> _retry{{this, &StoreListVM::RefreshStore}};

    std::vector<Text> _storeFrontContexts;
    std::optional<DateTime> _lastHandledEnd;  // the end of the last section that made the store load again
    Text _deepLinkId;
    RoutineHandle _scrolling;
    Connections _connections;
};
ENUM_NAMES(StoreListVM::ListState, LOADING, READY, EMPTY)

}
