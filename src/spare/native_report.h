// All that can be told of device and program, in one piece.
#pragma once
#include "base/ordered_map.h"
#include "platform/foundation/api/layers.h"

namespace Corvane::NativeReport {

// Made once, as the first call wants it: escaped for addresses or as it is.
const OrderedMap<Text, Text>& GetInfoDictionary(bool escapeUrl);

std::string GetNativeInfoString();  // a line each
void LogNativeInfo();

inline Text GetOpenGLESVersion() {
    return "none";
}  // the program draws by itself

}
