// What the rules need before the first game: every program, tool and test sets them up so.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Modules, word lists, offensive words, opponents' tunings and bags, from content/rules. Throws when a file is missing or broken.
void SetUpRules(const std::filesystem::path& folder);

}
