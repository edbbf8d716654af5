// Checks all files in content/server, which people edit. Finds what the server can't read, and names of
// things that don't exist.
#pragma once
#include "base/function.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Tells whether the client knows a name. The server doesn't have these lists itself.
struct ClientNames {
    Function<bool(const Text& key)> isText;
    Function<bool(const Text& archive, const Text& name)> isAsset;
    Function<bool(const Text& name)> isTrigger, isFact, isPopup, isLink;
};

// Returns the faults, each with its file and place. Tests have their own `folder`. If it is empty, the
// program's folder is checked.
std::vector<std::string> FindContentFaults(
    const ClientNames& client, const std::filesystem::path& folder = {});

}
