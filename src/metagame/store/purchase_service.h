// The store's listings, fetched once a session when somebody first asks for them.
#pragma once
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/storefronts.h"

namespace Lexaro {

class LexaroPurchaseService : public BaseService, public ILexaroPurchaseService, public Storefronts, public Tracked {
public:
    void GetProducts(const Text& storefront, Answer<Products> callback) override;
    bool CanAfford(const PurchaseItemModel& item) override;

private:
    Ref<StoreDto> Store() override { return _store; }
    Products ProductsOf(const Text& storefront);

    Ref<StoreDto> _store;
    Service<ILexaroProfileService> _profile;
};

}
