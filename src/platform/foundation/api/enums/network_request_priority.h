#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// When a request leaves, and in whose company.
enum class NetworkRequestPriority : int32_t {
    Low = 0,         // with the next High one, or as the tenth that waits
    High = 1,        // at the end of the frame, in one batch with all that wait
    Alone = 2,       // at once, by itself
    Background = 3,  // at the end of the frame, by itself, and behind all others
};
ENUM_NAMES(NetworkRequestPriority, Low, High, Alone, Background)

}
