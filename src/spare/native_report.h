// Collects everything that is known about the device and this program.
#pragma once
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane::NativeReport {

// The values are collected once, in the first call. Its `escapeUrl` decides for all later calls, too, whether
// they are escaped for use in a URL.
const OrderedMap<Text, Text>& GetInfoDictionary(bool escapeUrl);

std::string GetNativeInfoString();  // one line for each value
void LogNativeInfo();

// The engine draws without OpenGL.
inline Text GetOpenGLESVersion() {
    return "none";
}

}
