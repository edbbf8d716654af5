// What is for sale: content/server/store.json.
#pragma once
#include "rules/play/storefronts.h"
#include "server/core/call.h"

namespace Lexaro::Server {

class Listings : public Storefronts {
public:
    Ref<StoreDto> Store() override;
};

Ref<Response> BuyWithCurrency(Call& call, const Text& listingName, const Text& purchaseId);  // once for each id

}
