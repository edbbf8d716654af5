// Checks all files in content/server, which people edit. Each file can have a check of its own, beside the
// code that uses it (server/core/content.h). content_check.cpp has the rules that hold for all files, such as
// that each name refers to something.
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
    // Throws if the client can't use components of this type in the rules of content/server/features, or if it
    // can't read their data.
    Function<void(const Text& type, const Text& data)> checkComponent;
    const char* version;
    // Whether the text has a {0}, which needs a value.
    Function<bool(const Text& key)> hasPlaceholder = [](const Text&) { return false; };
};

// Returns the faults, each with its file and place.
std::vector<std::string> FindContentFaults(const ClientNames& client);

}
