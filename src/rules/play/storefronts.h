// Answers the rules' questions about store listings. Classes of the client and the server provide the store.
#pragma once
#include "platform/foundation/api/records/store.h"
#include "rules/play/api/player_services.h"

namespace Lexaro {

class Storefronts : public ICommonStorefrontService {
public:
    LineItems GetListingDebits(const Text& context, const Text& listing) override {
        return LineItemsOf(context, listing, &StoreListingSkuDto::Debit);
    }
    LineItems GetListingCredits(const Text& context, const Text& listing) override {
        return LineItemsOf(context, listing, &StoreListingSkuDto::Credit);
    }

protected:
    virtual Ref<StoreDto> Store() = 0;  // may return null
    std::vector<Ref<StoreFrontStoreListingDto>> ListingsOf(const Text& context);

private:
    LineItems LineItemsOf(
        const Text& context, const Text& listing, Ref<InventoryAdjustmentDto> StoreListingSkuDto::* side);
};

}
