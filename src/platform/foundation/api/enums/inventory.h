// Enumerations for changes of the inventory.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// Giftable is 1 here but 2 in CommodityItemType. Convert between the two by name: a numeric cast
// of Giftable gives a value that the other lacks.
enum class InventoryItemType : int32_t { Own = 0, Giftable = 1 };
ENUM_NAMES(InventoryItemType, Own, Giftable)

enum class ReferenceAction : int32_t {
    TurnBonusRoll = 0,
    Rewind = 1,
    ResetExpiration = 2,
    PayAhead = 3,
    Resurrection = 4,
    DoOver = 5,
    ExtraCredit = 6,
};
ENUM_NAMES(
    ReferenceAction, TurnBonusRoll, Rewind, ResetExpiration, PayAhead, Resurrection, DoOver, ExtraCredit)

}
