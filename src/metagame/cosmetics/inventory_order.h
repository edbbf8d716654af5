// The orders in which the inventories list cosmetics.
#pragma once
#include "base/enum_names.h"
#include "metagame/api/vanity_models.h"

namespace Lexaro {

enum class VanitySort : int32_t {
    NAME,
    RARITY,
    EARNED_DATE,
    REQUIRED_LEVEL,
    RECENTLY_FEATURED,
    COLLECTIONS_NAME
};
ENUM_NAMES(VanitySort, NAME, RARITY, EARNED_DATE, REQUIRED_LEVEL, RECENTLY_FEATURED, COLLECTIONS_NAME)

using VanityItems = std::vector<Ref<BaseVanityModel>>;

// Items that are equal in this order are sorted by name.
void Sort(VanityItems& items, VanitySort sort, const std::map<Text, Text>& albumNamesByTile = {});

// Puts items that the player can collect first, then the equipped one, then the others that the player owns.
// The rest is sorted by how many parts the player has collected. Equal items keep their order.
void SortByState(VanityItems& items);

}
