// Spells a text with the letters that a language has on its tiles.
#pragma once
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// Returns the text in lower case: "Cœur" becomes "coeur", and a Spanish "Ü" becomes "u". Characters that
// aren't letters stay.
std::string SpellWithTiles(GameLocale locale, std::string_view text);

}
