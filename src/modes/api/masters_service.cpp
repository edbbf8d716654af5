/*
 * Recognises the currency of the Tile Masters by its key, and picks the one whose event is running
 * from a list of dated currencies.
 */
#include "modes/api/masters_service.h"

#include "base/unicode.h"
#include "metagame/api/records/metagame_objects.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

bool IsLexaroMastersCurrency(const Text& commodityKey) {
    constexpr auto prefix = CommodityKeys::LexaroMastersCurrency;
    // A key shorter than the prefix is compared whole, so it doesn't match.
    return EqualIgnoreCase(commodityKey.View().substr(0, prefix.size()), prefix);
}

static bool IsRunning(const MetagameObjectDto& event, DateTime now) {
    const auto gracePeriod = TimeSpan::FromMinutes(1);
    // A date close to DateTime::Max() stands for an event without an end. Adding to it would overflow.
    const DateTime end =
        event.DateEnd < DateTime::Max() - gracePeriod ? event.DateEnd + gracePeriod : event.DateEnd;
    // Both bounds are exclusive: with an end at 12:00, the currency counts until just before
    // 12:01. A start at DateTime::Min() never counts as running.
    return event.Active && event.DateStart > DateTime::Min() && now > event.DateStart && now < end;
}

Ref<MetagameObjectDto> SelectRunningLexaroMastersCurrency(
    const std::vector<Ref<MetagameObjectDto>>& currencies, DateTime now) {
    Ref<MetagameObjectDto> latest;
    for (auto& currency : currencies) {
        // If two have begun at the same time, the first in the list stays.
        if (IsRunning(*currency, now) && (!latest || currency->DateStart > latest->DateStart)) {
            latest = currency;
        }
    }
    return latest;
}

}
