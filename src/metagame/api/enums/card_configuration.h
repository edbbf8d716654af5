// The types of card packs.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Zero is BRONZE, a real type, so a zeroed value doesn't mean "no pack".
enum class CardItemPackType : int32_t { BRONZE = 0, SILVER = 1, GOLD = 2, DIAMOND = 3 };
ENUM_NAMES(CardItemPackType, BRONZE, SILVER, GOLD, DIAMOND)

}
