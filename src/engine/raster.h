// Fills triangles with pictures and colours, in memory. A window and a hidden screen both show what this draws, so that
// they look the same everywhere. Pixels count from the upper left corner here.
#pragma once
#include "engine/texture.h"

namespace Engine::Raster {

struct Corner {
    float x = 0, y = 0;
    float u = 0, v = 0;  // in pixels of what it is covered with
    Color32 color;  // premultiplied
    // 1: the edge from here to a quad's next corner is its picture's edge, and drawn without steps
    uint32_t smooth = 0;
};

// How visible each pixel is: what shows through a picture's shape.
struct Mask {
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<uint8_t> alpha;
    uint64_t mark = 0;  // equal ones are alike, and in the same place
};

struct Area {  // of pixels; right and bottom are beyond it
    int left = 0, top = 0, right = 0, bottom = 0;
    bool Empty() const { return left >= right || top >= bottom; }
    bool operator==(const Area&) const = default;
    int64_t Pixels() const { return Empty() ? 0 : int64_t(right - left) * (bottom - top); }
    Area operator&(const Area& o) const {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right),
            std::min(bottom, o.bottom)};
    }
};

// What happens to the colours on their way: a matrix for hue and saturation, light added instead of laid over.
struct Effect {
    std::array<float, 9> colors{1, 0, 0, 0, 1, 0, 0, 0, 1};
    bool recolor = false;
    bool additive = false;
};

struct Fill {
    const Bitmap* pixels = nullptr;  // none: the corners' colours alone
    Area texels;  // of them: nothing outside is ever mixed in
    bool repeat = false;
    Area clip;
    const Mask* mask = nullptr;
    const Effect* effect = nullptr;
    bool replace = false;  // one colour in place of what was there
};

// Shapes that are filled alike: triangles, or quads with their corners in a row around them.
struct Shapes {
    Fill fill;
    std::span<const Corner> corners;
    bool quads = false;
};

// Each above the one before, in these parts of the target alone; none may overlap another. Several threads share what is
// much. A pixel doesn't depend on the parts: many small ones give the same picture as one large one.
void Draw(Bitmap& target, std::span<const Shapes> all, std::span<const Area> parts);

// Nothing that lies below is seen in this part.
bool Hides(const Shapes& shapes, const Area& part);

// How many pixels of the texture fall onto one of the target, at these three corners.
float Shrink(const Corner& a, const Corner& b, const Corner& c);

}
