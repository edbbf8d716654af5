// The priority of an analytics event, which the collector receives with the event.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Corvane {

enum class EventPriority : int32_t { Low = 0, Medium = 1, High = 2 };

}
