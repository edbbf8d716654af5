// Tries what people edit in content/server, whole: what can't be read, and names that nobody knows.
#pragma once
#include "base/function.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Names that only the client knows.
struct ClientNames {
    Function<bool(const Text& key)> isText;
    Function<bool(const Text& archive, const Text& name)> isAsset;
    Function<bool(const Text& name)> isTrigger, isFact, isPopup, isLink;
};

// Each fault has its file and place. Tests name a `folder` of their own; else the program's is looked through.
std::vector<std::string> FaultsOfContent(const ClientNames& client, const std::filesystem::path& folder = {});

}
