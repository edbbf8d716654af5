// Coloured pictures of emojis, from a font of the system.
#pragma once
#include "engine/sprite.h"

namespace Engine {

// Returns the picture of a character, which may have several code points, such as a flag. Null if it isn't an
// emoji.
Ref<Sprite> FindEmoji(std::u32string_view character);

}
