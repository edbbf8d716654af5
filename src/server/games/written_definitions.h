// The definitions that people have written. Each language has a file in content/server/definitions, a table
// from words to their definitions.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro::Server {

struct Explanation {
    Text word;  // in its usual spelling: "sartén" for the tiles SARTEN
    Text meaning;
};

// `spelled` is a word as tiles spell it (rules/board/spelling.h). Returns null if nobody has explained it.
const Explanation* FindWrittenDefinition(GameLocale locale, const std::string& spelled);

}
