/*
 * Shrinks the window's current picture to 128 rows, softens it `passes` times along x and then y,
 * and returns it as a texture, or nothing while there is no picture.
 */
#include "engine/blurred_screen.h"

#include "engine/display.h"

namespace Engine {

// Averages each pixel with its two neighbours along one axis, in the ratio 1 : 2 : 1.
static void Soften(Bitmap& picture, int dx, int dy) {
    // Reads from a copy, or pixels already softened would flow into the next ones.
    const Bitmap from = picture;
    for (int y = 0; y < from.height; ++y) {
        for (int x = 0; x < from.width; ++x) {
            const Color32 a = from.Row(std::max(y - dy, 0))[std::max(x - dx, 0)];
            const Color32 b = from.Row(y)[x];
            const Color32 c = from.Row(std::min(y + dy, from.height - 1))[std::min(x + dx, from.width - 1)];
            auto mix = [&](uint8_t Color32::* part) {
                // Adding 2 rounds to the nearest: 10, 20 and 33 give 85 / 4 = 21.
                return uint8_t((a.*part + 2 * b.*part + c.*part + 2) / 4);
            };
            picture.Row(y)[x] = {mix(&Color32::r), mix(&Color32::g), mix(&Color32::b), 255};
        }
    }
}

Ref<Texture> BlurredScreen(int passes) {
    constexpr int height = 128;
    const Bitmap& screen = Display::Picture();
    if (screen.pixels.empty()) return {};
    // Rounds the width up, so that it can't become 0: 1920 × 1080 becomes 228 × 128.
    Bitmap small = screen.Scaled((screen.width * height + screen.height - 1) / screen.height, height);
    for (int i = 0; i < passes; ++i) {
        Soften(small, /*dx=*/1, /*dy=*/0);
        Soften(small, /*dx=*/0, /*dy=*/1);
    }
    return Make<Texture>(std::move(small));
}

}
