// What is for sale: content/server/store.json.
#pragma once
#include "rules/play/storefronts.h"
#include "server/core/call.h"

namespace Lexaro::Server {

struct Call;

// A feature gives by itself what the listing stands for, once a video has been watched. False when it is not listed there;
// throws CommonException when its limit is reached.
bool CountVideoPurchase(Call& call, const Text& storefront, const Text& listing);

// What a free listing brings, counted as bought; nothing for who has had it.
std::vector<Ref<LineItemAdjustmentDto>> TakeGift(Call& call, const Text& listing);

class Listings : public Storefronts {
public:
    Ref<StoreDto> Store() override;
};

// Once for each id. If he names the price that he has seen, he pays no other.
Ref<Response> BuyWithCurrency(
    Call& call, const Text& listingName, const Text& purchaseId, const Text& price = nullptr);
// likewise, what the server is told later
Ref<Response> BuyWithoutServer(Call& call, const Text& listingName, const Text& purchaseId);

}
