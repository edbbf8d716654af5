// Pictures of parts of the screen, as the player sees them now.
#pragma once
#include "engine/texture.h"
#include "platform/foundation/api/layers.h"

namespace Engine {
class RectTransform;
}

namespace Lexaro::ScreenshotUtils {

// One for each rectangle, from a single drawing. What lies beyond the screen is left out.
std::vector<Ref<Texture>> GetRenderTextureTextures(const std::vector<const RectTransform*>& rects);
Ref<Texture> Cut(const Bitmap& picture, const Rect& pixels);  // counted from the lower left corner

}
