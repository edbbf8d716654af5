// A popup for players who are short of gems or medals. It offers packs that are large enough, and a bundle.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/store/store_models.h"

namespace Lexaro {

struct CurrencyUpsellBasePopupConfig : PopupConfig {
    Text CommodityKey;
    Text StorefrontContext;
    Text LiveOpsStorefrontContext;  // a bundle from here is preferred to one from StorefrontContext
    Text DefaultStorefrontContext;  // used if StorefrontContext has no offers
    bool IncludeBestValue = false;  // the second pack is the one with the best value
    AssetConfig Logo;               // of the mode in which the player needs the commodity
    int AmountNeeded = 0;
    Text From;

    CurrencyUpsellBasePopupConfig() = default;
    CurrencyUpsellBasePopupConfig(
        Text commodityKey, Text storefront, Text liveOpsStorefront, Text defaultStorefront);
};

struct UpsellOffers {
    using Products = ILexaroPurchaseService::Products;

    // The smallest pack that is large enough, and the next larger one. If there is none, the largest pack.
    Products Packs;
    Ref<PurchaseItemModel> Bundle;
    bool BundleIsLiveOps = false;

    static UpsellOffers Choose(
        const Products& main, const Products& liveOps, const CurrencyUpsellBasePopupConfig& config);
    Text TypeName() const;  // for analytics, such as "sku_gift_bundle"
};

class GemsUpsellPopupContent final : public PopupContent, public IStoreItemBuyer {
public:
    void ProcessConfig() override;
    void Cancel() override;
    void Purchase(const Ref<StoreItemModel>& item) override;

private:
    void Fields(ObservableBinder& binder) override;
    void LoadOffers();
    void OnUpsellProductsLoaded(const OrderedMap<Text, UpsellOffers::Products>& products);
    void Report(const Text& interaction, const Text& button);
    void ReportVideo();  // the player has chosen an offer that is paid with a video

    Observable<bool> _loadingProducts{true}, _isEmpty, _hasLogo;
    Observable<Ref<AssetConfig>> _logo;
    ObservableList<Ref<StoreItemModel>> _upsellProducts{/*disableSorting=*/true},
        _bundle{/*disableSorting=*/true};
    Observable<std::optional<DateTime>> _endDate;
    Observable<bool> _hasEndDate, _isUsedUp;
    Observable<std::optional<DateTime>> _next;  // when an offer that is used up can be bought again
    Observable<Action<>> _load{{this, &GemsUpsellPopupContent::LoadOffers}};
    Observable<Text> _ends;  // contains the event's name, and {0} for the time that is left
    UpsellOffers _offers;
    Connection _iconLoad;
};

}
