// The game's colours. content/theme.json gives them their names.
#pragma once
#include "engine/math.h"

namespace Engine {

// Reads "#rrggbb", "#rrggbbaa" or a colour's name. An alpha may follow: "gold 50%". If the text is none
// of these, returns nullopt.
std::optional<Color> ParseColor(std::string_view text);

}
