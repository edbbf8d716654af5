// Tells when a request is sent, and whether it shares a batch with others.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

enum class NetworkRequestPriority : int32_t {
    Low = 0,         // with the next High request, or when ten requests wait
    High = 1,        // at the end of the frame, in a batch
    Alone = 2,       // immediately, without a batch
    Background = 3,  // at the end of the frame, after all others, without a batch
};
ENUM_NAMES(NetworkRequestPriority, Low, High, Alone, Background)

}
