// Pictures made of others.
#pragma once
#include "engine/sprite.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

enum class LayerMode : int32_t { Normal = 0, Add = 1, Multiply = 2, Masked = 3 };
ENUM_NAMES(LayerMode, Normal, Add, Multiply, Masked)
enum class ImageSizeMode : int32_t { Stretch = 0, Tiled = 1 };
ENUM_NAMES(ImageSizeMode, Stretch, Tiled)

// `over`, tinted, on the picture below; never beyond that one's shape. Tiled: in its own size, from the middle. Otherwise
// stretched, then scaled about the middle and moved by parts of the whole.
Ref<Sprite> Layered(const Sprite& below, const Sprite& over, Color tint, LayerMode mode, bool tiled,
    Vec2 shift = {}, float scale = 1);

// The same picture with a texture of its own, which begins again beyond its edges.
Ref<Sprite> Repeating(const Sprite& picture);

}
