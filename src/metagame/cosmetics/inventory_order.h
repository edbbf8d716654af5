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

// By that alone, and what is equal in it by its name.
void Sort(VanityItems& items, VanitySort sort, const std::map<Text, Text>& albumNamesByTile = {});

// Keeps that order among equals: what is ready to collect, what is worn, what is owned, then by how near the player is to it.
void SortByState(VanityItems& items);

}
