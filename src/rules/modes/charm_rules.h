// What client and server agree on about charms.
#pragma once
#include "base/date_time.h"
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct CharmVariantDto;

// Two of one group can be active together only when they are of one level.
bool AreCharmsCompatible(const CharmVariantDto& a, const CharmVariantDto& b);

// What a video adds: the seconds under "Group.Level", else "Group", else "default", in any case of their letters.
std::optional<TimeSpan> CalculateCharmExtendedDurationWithVideoAd(const OrderedMap<Text, int>& extensionMapping, const CharmVariantDto& charm);

namespace CommodityKeyHelper {
inline bool IsBuffCommodityKey(const Text& key) { return key.View().starts_with("BF."); }
inline Text GetBuffIdFromCharmId(const Text& key) { return IsBuffCommodityKey(key) ? Text(key.View().substr(3)) : nullptr; }
inline bool IsCharmCommodityKey(const Text& key) { return GetBuffIdFromCharmId(key).View().starts_with("Charms"); }
}

}
