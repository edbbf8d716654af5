// Explains words in other languages than English by words of the same meaning. They come from the thesauri
// that Debian installs. Hunspell's dictionaries find the base words of inflected ones.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro::Server {

struct ThesaurusEntry {
    Text word;  // the base form in its usual spelling: "sartén" for the tiles SARTENES
    Text meaning;  // "vivienda, domicilio; hogar"
};
// Finds nothing in languages without a thesaurus.
std::optional<ThesaurusEntry> LookUpInThesaurus(GameLocale locale, std::string_view word);

}
