// How a picture from the server is compressed.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class CompressionTypeDto : int32_t { NONE = 0, ASTC = 1 };
ENUM_NAMES(CompressionTypeDto, NONE, ASTC)

}
