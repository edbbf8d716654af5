// Makes new pictures out of others.
#pragma once
#include "engine/sprite.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

enum class LayerMode : int32_t { Normal = 0, Add = 1, Multiply = 2, Masked = 3 };
ENUM_NAMES(LayerMode, Normal, Add, Multiply, Masked)
enum class ImageSizeMode : int32_t { Stretch = 0, Tiled = 1 };
ENUM_NAMES(ImageSizeMode, Stretch, Tiled)

// Draws `over`, multiplied by `tint`, onto `below`. The result has the size and the shape of `below`. With
// `tiled`, `over` keeps its own size and is repeated, starting in the middle. Otherwise it is stretched to
// the size of `below`, then scaled about the middle and moved by `shift`, which is a fraction of that size.
Ref<Sprite> MakeLayered(const Sprite& below, const Sprite& over, Color tint, LayerMode mode, bool tiled,
    Vec2 shift = {}, float scale = 1);

// Copies the picture into a texture of its own, which repeats itself beyond its edges.
Ref<Sprite> MakeRepeating(const Sprite& picture);

}
