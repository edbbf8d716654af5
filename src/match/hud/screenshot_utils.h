// Pictures of parts of the screen.
#pragma once
#include "engine/texture.h"
#include "platform/foundation/api/layers.h"

namespace Engine {
class RectTransform;
}

namespace Lexaro::ScreenshotUtils {

// Draws a picture to be shared. It is as large as on a phone, however small the window is, and leaves out
// what lies above the frame's canvas.
Ref<Texture> RenderForSharing(const RectTransform& frame, float pixelsPerUnit = 2);

// Cuts the rectangles out of the picture on the screen. What lies beyond the screen is left out.
std::vector<Ref<Texture>> GetRenderTextureTextures(const std::vector<const RectTransform*>& rects);
Ref<Texture> Crop(const Bitmap& picture, const Rect& pixels);  // `pixels` counts from the lower left corner

}
