/*
 * Makes textures in two ways: by drawing a frame's canvas again with a temporary camera, or by
 * copying pixels from the picture already on the screen. The first moves the canvas to another
 * layer for the time of the drawing and then restores it.
 */
#include "match/hud/screenshot_utils.h"

#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/node.h"

namespace Lexaro::ScreenshotUtils {

Ref<Texture> RenderForSharing(const RectTransform& frame, float pixelsPerUnit) {
    constexpr int UnusedLayer = 31;
    // While this exists, the canvas is on a layer of its own, which only the camera below draws.
    struct CanvasIsolation {
        explicit CanvasIsolation(Canvas& canvas)
            : canvas(canvas), inWorld(*canvas.inWorld), layer(canvas.node->layer) {
            canvas.inWorld.SetSilently(true);
            canvas.node->layer = UnusedLayer;
        }
        // Runs when RenderForSharing returns, after the picture is drawn and the camera is gone.
        ~CanvasIsolation() {
            canvas.inWorld.SetSilently(inWorld);
            canvas.node->layer = layer;
        }
        Canvas& canvas;
        const bool inWorld;
        const int layer;
    } isolation(frame.node.GetInParents<Canvas>()->Root());

    const auto area = frame.WorldRect();
    Node& cameraNode = Node::New("Baking");
    cameraNode.Place().SetWorldPosition(Vec3(area.Center(), 0));
    auto& camera = cameraNode.Add<Camera>();
    camera.size = area.height / 2;
    camera.mask = 1 << UnusedLayer;
    // Depends on the frame's own units, not on its size on the screen: a frame of 300 by 200 at 2
    // pixels per unit gives 600 by 400.
    const Vec2 pixels = frame.Size() * pixelsPerUnit;
    auto picture = camera.Render(int(std::lround(pixels.x)), int(std::lround(pixels.y)));
    cameraNode.DestroyNow();
    return picture;
}

Ref<Texture> Crop(const Bitmap& picture, const Rect& pixels) {
    auto clampToPicture = [](float at, int size) {
        // A rectangle wholly to the left of the picture, say from -30 to -10, gets 0 for both
        // sides and so a width of 0, not a negative one.
        return int(std::lround(std::clamp(at, 0.f, float(size))));
    };
    const int left = clampToPicture(pixels.x, picture.width);
    const int right = clampToPicture(pixels.Max().x, picture.width);
    // Bitmap rows count from the top. In a picture 100 high, y from 20 to 50 gives top 50 and
    // bottom 80, hence 30 rows.
    const int top = picture.height - clampToPicture(pixels.Max().y, picture.height);
    const int bottom = picture.height - clampToPicture(pixels.y, picture.height);
    Bitmap part(right - left, bottom - top);
    for (int y = 0; y < part.height; ++y) std::copy_n(picture.Row(top + y) + left, part.width, part.Row(y));
    return Make<Texture>(std::move(part));
}

std::vector<Ref<Texture>> GetRenderTextureTextures(const std::vector<const RectTransform*>& rects) {
    auto& screen = Display::Picture();
    std::vector<Ref<Texture>> pictures;
    for (auto* rect : rects) {
        auto& camera = Camera::Of(rect->node);
        auto area = rect->WorldRect();
        pictures.push_back(Crop(screen,
            Rect::Between(camera.WorldToScreen(area.Min()).Flat(), camera.WorldToScreen(area.Max()).Flat())));
    }
    return pictures;
}

}
