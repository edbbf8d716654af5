// Checks files in content/archives that must fit those in content/server: for example, each league needs its
// colours, and the prices of the store their pictures. Only the build uses this.
#pragma once
#include "base/function.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns the faults, each with its file. `read` returns the content of a file, which is named by its path
// below content/archives, without its ending.
std::vector<std::string> FindClientFileFaults(const Function<Value(const std::string& file)>& read);

// Finds texts that continue a numbered series, such as "QuickPhrase.009", while content/server has only the
// others. They never appear.
std::vector<std::string> FindTextsBeyondSeries(const Function<bool(const Text& key)>& isText);

}
