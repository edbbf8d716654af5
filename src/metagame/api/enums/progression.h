// The versions of the button that leads to the next game after a turn.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class EottNextGameVersion : int32_t { V1 = 0, V2 = 1 };
ENUM_NAMES(EottNextGameVersion, V1, V2)

}
