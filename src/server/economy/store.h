// The store: what is for sale, which content/server/store.json describes, and how players buy it.
#pragma once
#include "rules/play/storefronts.h"
#include "server/core/call.h"

namespace Lexaro::Server {

struct Call;

// Counts a purchase that the player has paid for by watching a video. The caller gives the player what the
// listing stands for. Returns false if the storefront hasn't got the listing. Throws CommonException if the
// player has reached its limit.
bool CountVideoPurchase(Call& call, const Text& storefront, const Text& listing);

// Counts a free listing as bought, and returns its contents, which the caller gives to the player. Returns
// nothing if the player has had it before.
std::vector<Ref<LineItemAdjustmentDto>> ClaimFreeListing(Call& call, const Text& listing);

class Listings : public Storefronts {
public:
    Ref<StoreDto> Store() override;
};

// Sells a listing for coins or other commodities, once for each `purchaseId`. If `price` is given, it is the
// price that the player has seen, and the purchase fails if that has changed.
Ref<Response> BuyWithCurrency(
    Call& call, const Text& listingName, const Text& purchaseId, const Text& price = nullptr);
// The same for a purchase that was made without a connection to the server.
Ref<Response> BuyWithoutServer(Call& call, const Text& listingName, const Text& purchaseId);

}
