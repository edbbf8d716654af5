// Spells words with tiles.
#pragma once
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class Speller {
public:
    explicit Speller(GameLocale locale);

    // Returns the numbers of a word's letters. Accents that tiles don't have are removed: "été" becomes
    // "ete". Returns nothing if the word has foreign letters or capitals.
    std::optional<std::string> Spell(std::u32string_view word) const;

private:
    std::array<std::string, 0x180> _numbers;  // the letters of each character: mostly one, but two for "ß"
    // Two letters that have one tile, such as the Spanish "ch".
    std::vector<std::pair<std::string, std::string>> _pairs;
};

}
