// The server's storefronts: asked for when somebody first needs them, kept on this device, and turned into offers.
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
    std::optional<DateTime> _ends;  // of what ends first: then there is something new
    std::vector<Text> _mappings;  // asked for last
    std::vector<Answer<>> _waiting;
    OrderedMap<Text, Ref<PurchaseItemLimitModel>> _limits;  // by the listing's name
    Connections _connections;
};

class StoreListingService final : public BaseService,
                                  OfPlayer<ListingsOfPlayer>,
                                  public Storefronts,
                                  public Tracked {
public:
    using Products = ILexaroPurchaseService::Products;

    // In their storefronts' order. What costs money is among them only when the platform's store has a price for it.
    void GetProducts(const Text& storefront, Answer<Products> callback);
    void GetProducts(std::vector<Text> storefronts, Answer<OrderedMap<Text, Products>> callback);
    OrderedMap<Text, Text> DisplayDetails(const Text& storefront) const;
    Ref<StoreListingSkuDto> FindListing(const Text& name) const;  // null: this device knows none of that name
    void Expire() { _isFresh = false; }  // the server is asked again at the next need,
    // or now: offers that are shown follow, since they share their limits
    void Renew() { Expire(), WhenKnown(nullptr); }
    void Reprice(Ref<PurchaseItemModel> item);  // likewise, and this one costs what the server then says

    Ref<PurchaseItemModel> GeneratePurchaseItemModel(
        const Text& storefront, const StoreListingSkuDto& listing, const Text& listingId);

private:
    void Init() override;
    Ref<StoreDto> Store() override { return _store; }

    void WhenKnown(Answer<> then);
    void FindEnd();
    void OnStoreListings(const Ref<StoreResponseDto>& data);
    Products ProductsOf(const Text& storefront);
    Ref<PurchaseItemLimitModel> LimitOf(const Text& listingName);

    void AddCommands();
    void ListItems(const Text& contextOrIndex);

    Service<IAPService> _iap;
};

}
