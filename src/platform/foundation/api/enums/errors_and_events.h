// Visual effects that the server can ask for.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class ClientEffect : int32_t { None = 0, Shine = 1 };
ENUM_NAMES(ClientEffect, None, Shine)

}
