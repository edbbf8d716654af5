// Tries what people edit in content/server, whole: what can't be read, and names that nobody knows.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// What only the client's archives tell.
struct ArchivedNames {
    bool (*isText)(const Text& key);
    bool (*isAsset)(const Text& archive, const Text& name);
};

std::vector<std::string> FaultsOfContent(const ArchivedNames& archived);  // each with its file and place

}
