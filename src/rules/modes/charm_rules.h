// What client and server agree on about charms.
#pragma once
#include "base/date_time.h"
#include "base/object.h"
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct CharmDto;
struct CharmFilterDto;
struct CharmVariantDto;
struct Prize;
enum class GameMode : int32_t;
enum class GameType : int32_t;

// Two of one group can be active together only when they are of one level.
bool AreCharmsCompatible(const CharmVariantDto& a, const CharmVariantDto& b);

// What a video adds: the seconds under "Group.Level", else "Group", else "default", in any case of their letters.
std::optional<TimeSpan> CalculateCharmExtendedDurationWithVideoAd(
    const OrderedMap<Text, int>& extensionMapping, const CharmVariantDto& charm);

// What the charms that a player wears add to what he wins.
namespace CharmsManager {

// Games are where a charm works, commodities and their categories where it doesn't. Who asks without one passes it over.
bool PassesFilters(const std::vector<Ref<CharmFilterDto>>& filters, const Text& commodityKey,
    const Text& commodityCategoryKey, std::optional<GameType> type, std::optional<GameMode> mode);
std::vector<Ref<Prize>> GetCharmsCommodityGrants(const std::vector<Ref<CharmDto>>& equippedCharms,
    const Text& commodityKey, const Text& commodityCategoryKey, std::optional<int> quantity,
    std::optional<GameType> type, std::optional<GameMode> mode);

}

namespace CommodityKeyHelper {
inline bool IsBuffCommodityKey(const Text& key) {
    return key.View().starts_with("BF.");
}
inline Text GetBuffIdFromCharmId(const Text& key) {
    return IsBuffCommodityKey(key) ? Text(key.View().substr(3)) : nullptr;
}
inline bool IsCharmCommodityKey(const Text& key) {
    return GetBuffIdFromCharmId(key).View().starts_with("Charms");
}
}

}
