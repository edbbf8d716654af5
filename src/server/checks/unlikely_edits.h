// Finds numbers that an edit has made many times larger or smaller, such as 120 in place of 12. This can be
// meant. So the build only mentions them, and goes on.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// `before` and `now` are two versions of a file. Each message begins with the place of the number. A slip of the
// keyboard makes a number ten times as large, and a wrong unit at least 24 times.
std::vector<std::string> FindUnlikelyEdits(const Value& before, const Value& now, double leastFactor = 8);

}
