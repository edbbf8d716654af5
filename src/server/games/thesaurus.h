// What words of other languages than English mean, in words that mean the same: from the thesauri that Debian installs.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro::Server {

struct ThesaurusEntry {
    Text word;  // as books spell it, and in its basic form: "sartén" for the tiles SARTENES
    Text meaning;  // "vivienda, domicilio; hogar"
};
// none for languages without a thesaurus
std::optional<ThesaurusEntry> LookUp(GameLocale locale, std::string_view word);

}
