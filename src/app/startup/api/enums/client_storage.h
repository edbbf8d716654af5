// The enumerations of this folder's records.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Harbix {

enum class VersionStatus : int32_t { Ok = 0, Deprecated = 1, Maintenance = 2 };
ENUM_NAMES(VersionStatus, Ok, Deprecated, Maintenance)

}
