// Draws triangles and quads with pictures and colours into a bitmap in memory. Windows and hidden screens
// show what this draws, so they look the same everywhere. Pixels count from the upper left corner here.
#pragma once
#include "engine/texture.h"

namespace Engine::Raster {

struct Corner {
    float x = 0, y = 0;
    float u = 0, v = 0;  // the place in the texture, in its pixels
    Color32 color;       // premultiplied
    // 1: the edge from this corner to the quad's next one is an outer edge of the picture and is smoothed.
    uint32_t smooth = 0;
};

// How visible each pixel of an area is, from 0 to 255. A mask cuts what is drawn to the shape of a picture.
struct Mask {
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<uint8_t> alpha;
    uint64_t mark = 0;  // masks with the same mark have the same place and content
};

// A rectangle of pixels. `right` and `bottom` are the first column and row outside.
struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;
    bool Empty() const { return left >= right || top >= bottom; }
    bool Contains(int x, int y) const { return x >= left && x < right && y >= top && y < bottom; }
    bool operator==(const Area&) const = default;
    int64_t Pixels() const { return Empty() ? 0 : int64_t(right - left) * (bottom - top); }
    Area operator&(const Area& o) const {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right),
            std::min(bottom, o.bottom)};
    }
};

// Changes colours while they are drawn.
struct Effect {
    std::array<float, 9> colors{1, 0, 0, 0, 1, 0, 0, 0, 1};  // a matrix for red, green and blue
    bool recolor = false;  // whether `colors` is used
    bool additive = false;  // adds the colours to what lies below, like light
};

// What shapes are filled with.
struct Fill {
    const Bitmap* pixels = nullptr;  // the texture; if null, only the corners' colours are drawn
    Area texels;  // the part of the texture to use; nothing outside is ever mixed in
    bool repeat = false;  // whether the texture repeats beyond that part
    Area clip;
    const Mask* mask = nullptr;
    const Effect* effect = nullptr;
    bool replace = false;  // replaces what lies below instead of blending with it
};

// Shapes with the same fill. They are triangles, or quads whose corners are listed in a row around them.
struct Shapes {
    Fill fill;
    std::span<const Corner> corners;
    bool quads = false;
};

// Draws the shapes, each above the ones before. Only the given parts of the target change; they must not
// overlap. Several threads share large amounts of work. The picture doesn't depend on how it is divided into
// parts.
void Draw(Bitmap& target, std::span<const Shapes> all, std::span<const Area> parts);

// Whether the shapes cover this part completely, so that nothing below them is seen there.
bool Hides(const Shapes& shapes, const Area& part);

// How many pixels of the texture one pixel of the target covers, in a triangle with these corners.
float ShrinkFactor(const Corner& a, const Corner& b, const Corner& c);

}
