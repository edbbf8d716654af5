// Tells how a player gets a commodity: as a possession, or to give it to others.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class CommodityItemType : int32_t { Inventory = 0, Giftable = 2 };
ENUM_NAMES(CommodityItemType, Inventory, Giftable)

}
