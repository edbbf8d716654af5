// The rules about charms that client and server share.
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

// Charms of the same group can only be active together if they have the same level.
bool AreCharmsCompatible(const CharmVariantDto& a, const CharmVariantDto& b);

// The time that a charm lasts longer after the player has watched a video advert. `extensionMapping` contains
// seconds for "Group.Level", "Group" or "default", and the first of these that exists is used.
std::optional<TimeSpan> CalculateCharmExtendedDurationWithVideoAd(
    const OrderedMap<Text, int>& extensionMapping, const CharmVariantDto& charm);

// Calculates what the player's equipped charms add to a reward.
namespace CharmsManager {

// A filter for the type or mode of games lists where the charm works. A filter for commodities or their
// categories lists where it doesn't. If the argument for a filter is missing, that filter is ignored.
bool PassesFilters(const std::vector<Ref<CharmFilterDto>>& filters, const Text& commodityKey,
    const Text& commodityCategoryKey, std::optional<GameType> type, std::optional<GameMode> mode);
std::vector<Ref<Prize>> GetCharmsCommodityGrants(const std::vector<Ref<CharmDto>>& equippedCharms,
    const Text& commodityKey, const Text& commodityCategoryKey, std::optional<int> quantity,
    std::optional<GameType> type, std::optional<GameMode> mode);

}

namespace CommodityKeyHelper {
inline constexpr std::string_view BuffKeyPrefix = "BF.";
inline bool IsBuffCommodityKey(const Text& key) {
    return key.View().starts_with(BuffKeyPrefix);
}
inline Text GetBuffIdFromCharmId(const Text& key) {
    return IsBuffCommodityKey(key) ? Text(key.View().substr(BuffKeyPrefix.size())) : nullptr;
}
inline bool IsCharmCommodityKey(const Text& key) {
    return GetBuffIdFromCharmId(key).View().starts_with("Charms");
}
}

}
