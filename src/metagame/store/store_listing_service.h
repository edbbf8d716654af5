// Loads the server's storefronts when they are first needed, caches them on this device, and turns their
// listings into offers.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/storefronts.h"

namespace Harbix {
class IAPService;
}

namespace Lexaro {

struct ListingsOfPlayer {
    Ref<StoreDto> _store;
    bool _isFresh = false;
    std::optional<DateTime> _nextEnd;  // when the first storefront ends, and the store must be loaded again
    std::vector<Text> _requestedMappings;  // the storefront mappings in the last request
    std::vector<Answer<>> _pendingCallbacks;
    OrderedMap<Text, Ref<PurchaseItemLimitModel>> _limits;  // by the listing's name
};

class StoreListingService final : public BaseService,
                                  OfPlayer<ListingsOfPlayer>,
                                  public Storefronts,
                                  public Tracked {
public:
    using Products = ILexaroPurchaseService::Products;

    // The offers are in the order of their storefront. Those for real money are left out if the platform's
    // store has no price for them.
    void GetProducts(const Text& storefront, Answer<Products> callback);
    void GetProducts(std::vector<Text> storefronts, Answer<OrderedMap<Text, Products>> callback);
    OrderedMap<Text, Text> DisplayDetails(const Text& storefront) const;
    Ref<StoreListingSkuDto> FindListing(const Text& name) const;  // null if this device doesn't know the name
    // Makes the next caller load the store again.
    void Expire() { _isFresh = false; }
    // Loads the store again now. Offers that are on the screen get the new limits, too.
    void Reload() {
        Expire();
        LoadIfNecessary(nullptr);
    }
    // Like Reload, but also gives this item its new price.
    void ReloadPrice(Ref<PurchaseItemModel> item);

    Ref<PurchaseItemModel> GeneratePurchaseItemModel(
        const Text& storefront, const StoreListingSkuDto& listing, const Text& listingId);

private:
    void Init() override;
    Ref<StoreDto> Store() override { return _store; }

    void LoadIfNecessary(Answer<> onLoaded);  // loads the store if necessary
    void UpdateNextEnd();
    void OnStoreListings(const Ref<StoreResponseDto>& data);
    Products ProductsOf(const Text& storefront);
    std::vector<Text> MoneySkusOf(const std::vector<Text>& storefronts);
    Ref<PurchaseItemLimitModel> LimitOf(const Text& listingName);

    void AddConsoleCommands();
    void LogItems(const Text& contextOrIndex);

    Service<IAPService> _iap;
};

}
