// How far the loading of an asset is.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

enum class AssetLoadingState : int32_t { LOADING = 0, LOADED = 1, FAILED = 2 };
ENUM_NAMES(AssetLoadingState, LOADING, LOADED, FAILED)

}
