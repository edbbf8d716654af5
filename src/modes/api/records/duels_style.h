// Where the art of a duels event is. Clients load it from there, and the build checks whether it exists.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

Text DuelsStylePath(const Text& styleId);  // the path of the style's archive; "" without a style

}
