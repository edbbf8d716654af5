// Who is short of gems is offered the packs that would do, and a bundle.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/store/store_models.h"

namespace Lexaro {

struct CurrencyUpsellBasePopupConfig : PopupConfig {
    Text CommodityKey;
    Text StorefrontContext;
    Text LiveOpsStorefrontContext;  // its bundle comes before the other's
    Text DefaultStorefrontContext;  // when the first has nothing
    bool IncludeBestValue = false;
    AssetConfig Logo;  // of the mode that lacks them
    int AmountNeeded = 0;
    Text From;

    CurrencyUpsellBasePopupConfig() = default;
    CurrencyUpsellBasePopupConfig(
        Text commodityKey, Text storefront, Text liveOpsStorefront, Text defaultStorefront);
};

struct UpsellOffers {
    using Products = ILexaroPurchaseService::Products;

    Products Packs;  // the smallest that would do, and the next; where none would, the largest
    Ref<PurchaseItemModel> Bundle;
    bool BundleIsLiveOps = false;

    static UpsellOffers Choose(
        const Products& main, const Products& liveOps, const CurrencyUpsellBasePopupConfig& config);
    Text TypeName() const;  // "sku_gift_bundle"
};

class GemsUpsellPopupContent final : public PopupContent, public IStoreItemBuyer {
public:
    void ProcessConfig() override;
    void Cancel() override;
    void Purchase(const Ref<StoreItemModel>& item) override;

private:
    void Fields(ObservableBinder& binder) override;
    void Load();
    void OnUpsellProductsLoaded(const OrderedMap<Text, UpsellOffers::Products>& products);
    void Report(const Text& interaction, const Text& button) const;

    Observable<bool> _loadingProducts{true}, _isEmpty, _hasLogo;
    Observable<Ref<AssetConfig>> _logo;
    ObservableList<Ref<StoreItemModel>> _upsellProducts{true}, _bundle{true};
    Observable<std::optional<DateTime>> _endDate;
    Observable<bool> _hasEndDate, _isUsedUp;
    Observable<std::optional<DateTime>> _next;  // when there is something again
    Observable<Action<>> _load{{this, &GemsUpsellPopupContent::Load}};
    Observable<Text> _ends;  // the event, and {0} for the time that it has
    UpsellOffers _offers;
};

}
