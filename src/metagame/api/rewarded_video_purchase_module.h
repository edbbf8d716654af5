// Lets the player get a commodity by watching a video, which pays for a listing that contains the commodity.
// This is for buttons outside the store, such as the showdown's. ILexaroPurchaseService shows the video.
#pragma once
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

class RewardedVideoPurchaseModule : public Tracked {
public:
    // Asks for the products once, and the answer may come after the constructor has returned. The
    // callback therefore keeps its own copy of the key and only a weak reference to the module.
    RewardedVideoPurchaseModule(Text placement, const Text& storefront, Text commodityKey)
        : _placement(std::move(placement)) {
        _store->GetProducts(
            storefront, [self = Weak(this), commodityKey](ILexaroPurchaseService::Products products) {
                // Takes the first match, not the best: if three products credit 0, 20 and 50, the
                // one with 20 is chosen.
                auto item = std::ranges::find_if(
                    products, [&](auto& product) { return product->QuantityCredited(commodityKey) > 0; });
                if (item == products.end()) {
                    Log::Error(products.empty() ? "No items found for storefront"
                                                : "Storefront has no items for ad commodity key");
                } else if (self) {
                    self->_item = *item;
                }
            });
    }

    bool IsAvailable() const {
        // False until the products have arrived, and for good if none matched. The limit and the
        // video are checked anew on each call.
        return _item && !_item->IsPurchaseLimitReached() && _ads->IsRewardedVideoEligible(_placement);
    }

    void TryToPayWithAd(Action<bool> paid, OrderedMap<Text, Text> details = {}) {
        // Here the answer comes before the method returns, so callers must be ready for that.
        if (!IsAvailable()) return paid(false);
        auto purchase = Make<LexaroPurchaseModel>(_item);
        purchase->HasToShowConfirmation = false;
        purchase->VideoDetails = std::move(details);
        // Added before Buy, so that no result can be missed. It captures only `paid`, and thus
        // still works if the module is gone by then.
        purchase->AddCallback([paid](const Ref<PurchaseTransaction>& transaction) {
            paid(transaction->IsSuccesfulPurchase());
        });
        _store->Buy(purchase);
    }

private:
    const Text _placement;
    Ref<PurchaseItemModel> _item;
    Service<IAdsService> _ads;
    Service<ILexaroPurchaseService> _store;
};

}
