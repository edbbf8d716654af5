// The types of cards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// A zeroed value means Regular, because no enumerator stands for "unknown".
enum class CardItemTypeDto : int32_t { Regular = 0, Wildcard = 1 };
ENUM_NAMES(CardItemTypeDto, Regular, Wildcard)

}
