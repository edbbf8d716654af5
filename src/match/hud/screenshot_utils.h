// Pictures of parts of the screen.
#pragma once
#include "engine/texture.h"
#include "platform/foundation/api/layers.h"

namespace Engine {
class RectTransform;
}

namespace Lexaro::ScreenshotUtils {

// To be sent: as large as a phone shows it, however small the window, and without what lies over its canvas.
Ref<Texture> Bake(const RectTransform& frame, float pixelsPerUnit = 2);

// As the player sees them now: one for each rectangle, from a single drawing. What lies beyond the screen is left out.
std::vector<Ref<Texture>> GetRenderTextureTextures(const std::vector<const RectTransform*>& rects);
Ref<Texture> Cut(const Bitmap& picture, const Rect& pixels);  // counted from the lower left corner

}
