#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class LivePVPSessionStatus : int32_t { Open = 0, AlreadyOpen = 1 };
ENUM_NAMES(LivePVPSessionStatus, Open, AlreadyOpen)

}
