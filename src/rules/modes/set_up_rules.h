// Loads what the rules need. Every program, tool and test calls this before its first game.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Registers the game modules, word lists, offensive words, settings of computer players and bags of letters.
// `folder` is content/rules. Throws if a file is missing or broken.
void SetUpRules(const std::filesystem::path& folder);

}
