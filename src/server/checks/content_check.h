// Checks the names in content/server, which people edit. Each name must lead somewhere, and two things must not
// have the same one. All else is up to the file itself: it must load (server/core/content.h), and new players
// must be able to play with it (trial_run.h).
#pragma once
#include "base/function.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Tells whether the client knows a name. The server doesn't have these lists itself.
struct ClientNames {
    Function<bool(const Text& key)> isText;
    Function<bool(const Text& archive, const Text& name)> isAsset;
    Function<bool(const Text& name)> isTrigger, isFact, isPopup, isLink, isLock, isDuelsStyle;
    // Throws FormatError if the client can't read this component of a rule.
    Function<void(const Text& type, const Text& data)> checkComponent;
};

// Returns the faults, each with its file and place.
std::vector<std::string> FindContentFaults(ClientNames client);

}
