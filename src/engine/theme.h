// The game's colours, by the names that content/theme.json gives them.
#pragma once
#include "engine/math.h"

namespace Engine {

// "#rrggbb", "#rrggbbaa", or a name; either also with an alpha: "gold 50%". None when it says no colour.
std::optional<Color> ParseColor(std::string_view text);

}
