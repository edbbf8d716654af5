// Tells whether a user is online.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class PresenceStatus : int32_t { Unknown = 0, None = 1, Yellow = 2, Green = 3 };
ENUM_NAMES(PresenceStatus, Unknown, None, Yellow, Green)

}
