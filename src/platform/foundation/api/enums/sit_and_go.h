// The states of an arena, which records call SitAndGo.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class SitAndGoStatus : int32_t { Playing = 0, WaitingForPlayers = 1, Completed = 2, Hidden = 3 };
ENUM_NAMES(SitAndGoStatus, Playing, WaitingForPlayers, Completed, Hidden)

}
