// Explains words in other languages than English: by what people have written about them, or else by words of
// the same meaning. These come from the thesauri that Debian installs. Hunspell's dictionaries find the base
// words of inflected ones.
#pragma once
#include "server/games/written_definitions.h"

namespace Lexaro::Server {

// A form is explained by its base word: "sartenes" by "sartén".
std::optional<Explanation> ExplainWord(GameLocale locale, std::string_view word);

}
