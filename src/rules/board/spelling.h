#pragma once
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// What somebody has written, as a language's tiles spell it, in small letters: "Cœur" is "coeur", and a Spanish "Ü" a "u". What is no
// letter stays.
std::string SpellWithTiles(GameLocale locale, std::string_view text);

}
