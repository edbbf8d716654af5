// The tags that texts can have, such as <b>. The build also needs them, to check the texts.
#pragma once
#include <array>
#include <string_view>

namespace Engine {

// Tags that change the look of what stands between them and their end, such as </b>.
inline constexpr std::array<std::string_view, 16> pairedTags{"b", "i", "u", "s", "color", "alpha", "size",
    "font", "sup", "sub", "cspace", "voffset", "align", "nobr", "noparse", "link"};
// A line break and a picture. They have no end.
inline constexpr std::array<std::string_view, 2> singleTags{"br", "sprite"};

}
