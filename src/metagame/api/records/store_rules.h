// What the store's two sides, client and server, must see alike.
#pragma once
#include "base/encoding.h"
#include "base/hash.h"
#include "base/unicode.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/store.h"

namespace Harbix {

inline bool CostsMoney(const StoreListingSkuDto& listing) {
    return !listing.IapSku.Empty() && !EqualIgnoreCase(listing.IapSku, "na");
}

// When a purchase limit that begins to count now is lifted: after the span, or, if fixed, at that time of day; at the latest
// with the end of the offer, for the next one has a limit of its own.
inline DateTime NextLimitReset(DateTime now, TimeSpan span, bool isFixed, std::optional<DateTime> offerEnds) {
    DateTime reset = isFixed ? now.Date() + span : now + span;
    if (reset <= now && isFixed) reset = reset.AddDays(1);
    return offerEnds && *offerEnds > now && *offerEnds < reset ? *offerEnds : reset;
}

// The development store's proof of a payment. Its key is no secret: that store sells to everybody for nothing.
namespace DevelopmentReceipt {
inline std::string Payload(std::string_view productId, std::string_view transactionId) {
    return Concat(
        productId, '|', HexLower(HmacSha256("development store", Concat(productId, '|', transactionId))));
}
inline std::string_view ProductId(std::string_view payload) {
    return payload.substr(0, payload.find('|'));
}
}

}
