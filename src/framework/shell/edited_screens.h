// Finds out what an edit of content/archives or content/texts has spoilt on the screens. The build's check
// mentions it. The components' types must be registered.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Compares two versions of a screen's file, such as that of "lobby/cards/GameCard". Each message begins with the
// path of a node. Throws if one of the versions is broken.
std::vector<std::string> FindSpoiltParts(const std::string& screen, const Value& before, const Value& now);

// Compares two versions of a file in content/texts. `archives` is the folder content/archives. Each message begins
// with the key of a text that was made longer, and no longer fits.
std::vector<std::string> FindTooLongTexts(
    const std::filesystem::path& archives, const Value& before, const Value& now);

}
