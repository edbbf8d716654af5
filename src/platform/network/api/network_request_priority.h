/*
 * Defines the priorities that a request can have, with their names as text.
 */
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

enum class NetworkRequestPriority : int32_t { Low = 0, High = 1, Alone = 2, Background = 3 };
ENUM_NAMES(NetworkRequestPriority, Low, High, Alone, Background)

}
