// Rules of the store that the client and the server share.
#pragma once
#include "base/encoding.h"
#include "base/hash.h"
#include "base/unicode.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/store.h"
#include "platform/foundation/game_day.h"

namespace Harbix {

inline bool CostsMoney(const StoreListingSkuDto& listing) {
    return !listing.IapSku.Empty() && !EqualIgnoreCase(listing.IapSku, "na");
}

// Returns when a purchase limit ends that starts now: after `span` or, if `isFixed` is set, at that time of
// day. It never lasts longer than the offer, because the next offer has a limit of its own.
inline DateTime NextLimitReset(DateTime now, TimeSpan span, bool isFixed, std::optional<DateTime> offerEnds) {
    DateTime reset = (isFixed ? StartOfDay(DayNumber(now)) : now) + span;
    if (reset <= now && isFixed) reset = reset.AddDays(1);
    const bool endsWithOffer = offerEnds && *offerEnds > now && *offerEnds < reset;
    return endsWithOffer ? *offerEnds : reset;
}

// The receipts of the development store. Their key isn't secret, because everything in that store is free.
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
