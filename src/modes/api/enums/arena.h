/*
 * Defines the four states of a fast play and registers their names as text.
 */
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class FastPlayStatus : int32_t { Playing = 0, WaitingForPlayers = 1, Completed = 2, Hidden = 3 };
ENUM_NAMES(FastPlayStatus, Playing, WaitingForPlayers, Completed, Hidden)

}
