#include "engine/raster.h"

#include "base/pool.h"

namespace Engine::Raster {

namespace {

// One pixel (4) or two (8), as bytes, or as wider numbers to calculate with. Factors go from 0 to 256.
using Bytes8 = uint8_t __attribute__((ext_vector_type(8)));
using Words8 = uint16_t __attribute__((ext_vector_type(8)));
using Bytes4 = uint8_t __attribute__((ext_vector_type(4)));
using Words4 = uint16_t __attribute__((ext_vector_type(4)));

template <class V>
V Load(const void* from) {
    V value;
    std::memcpy(&value, from, sizeof value);
    return value;
}
template <class V>
void Store(void* to, V value) {
    std::memcpy(to, &value, sizeof value);
}

Words8 ToWords(Bytes8 v) {
    return __builtin_convertvector(v, Words8);
}
Bytes8 ToBytes(Words8 v) {
    return __builtin_convertvector(v, Bytes8);
}
constexpr uint16_t ToFactor(uint8_t c) {
    return uint16_t(c + (c >> 7));
}

constexpr int MaxPieceLength =
    256;  // pixels of a row that are drawn at a time; they fit into the fastest cache

// A piece of a row, and what part of the texture it shows. The texture's coordinates are calculated from a
// start pixel, whose column is a multiple of MaxPieceLength. So a pixel gets the same colour whether the
// whole picture is drawn or only a part of it.
struct RowPiece {
    int skip;      // pixels between the start pixel and the piece
    int count;     // pixels in the piece
    float u, v;    // at the middle of the start pixel
    float du, dv;  // the change from pixel to pixel
};

// A value that changes evenly over the plane.
struct Slope {
    float at;      // at the middle of the pixel 0, 0
    float dx, dy;  // the change from pixel to pixel
    float operator()(float x, float y) const { return at + dx * x + dy * y; }
};

// ---- Fetching pixels from the texture ----

// Mixes the pixels i and j of two rows. fx is the share of j, fy that of the lower row, both in 1/256.
Color32 MixTexels(const Color32* upper, const Color32* lower, int i, int j, int fx, int fy) {
    Words4 a = __builtin_convertvector(Load<Bytes4>(upper + i), Words4);
    Words4 b = __builtin_convertvector(Load<Bytes4>(upper + j), Words4);
    Words4 c = __builtin_convertvector(Load<Bytes4>(lower + i), Words4);
    Words4 d = __builtin_convertvector(Load<Bytes4>(lower + j), Words4);
    Words4 left = (a * uint16_t(256 - fy) + c * uint16_t(fy)) >> 8;
    Words4 right = (b * uint16_t(256 - fy) + d * uint16_t(fy)) >> 8;
    Words4 mixed = (left * uint16_t(256 - fx) + right * uint16_t(fx)) >> 8;
    return std::bit_cast<Color32>(__builtin_convertvector(mixed, Bytes4));
}

constexpr int MaxShrink = 2;  // the most texels for a pixel that MixAlongRow can cope with

// Mixes the texels for pixels that run along a row of the texture. They all lie between the same two rows,
// which are mixed first, so that each pixel only has to mix two neighbours. The first pixel lies between the
// texels 0 and 1. `u` is its place there, and `du` the distance between pixels, both in 1/65536. `out` must
// have room for an even number of pixels.
void MixAlongRow(const Color32* upper, const Color32* lower, int fy, int u, int du, int count, Color32* out) {
    // Two more than needed, because an odd count of pixels is followed by one that nothing shows.
    static thread_local std::array<Words4, MaxShrink * MaxPieceLength + 2> mixed;
    const int last = (u + du * (count - 1)) >> 16;
    for (int x = 0; x < last + 2; x += 2) {
        const int at = std::min(x, last);  // if the number of texels is odd, one of them is mixed twice
        Words8 high = ToWords(Load<Bytes8>(upper + at));
        Words8 low = ToWords(Load<Bytes8>(lower + at));
        Store(&mixed[size_t(at)], (high * uint16_t(256 - fy) + low * uint16_t(fy)) >> 8);
    }
    // Two pixels at a time. Their places between two texels are what is left when the numbers overflow.
    auto a = uint16_t(u);
    auto b = uint16_t(u + du);
    Words8 places{a, a, a, a, b, b, b, b};
    for (int i = 0; i < count; i += 2) {
        auto one = Load<Words8>(&mixed[size_t(u >> 16)]);
        auto other = Load<Words8>(&mixed[size_t((u + du) >> 16)]);
        Words8 left = __builtin_shufflevector(one, other, 0, 1, 2, 3, 8, 9, 10, 11);
        Words8 right = __builtin_shufflevector(one, other, 4, 5, 6, 7, 12, 13, 14, 15);
        Words8 share = places >> 8;
        Store(out + i, ToBytes((left * (uint16_t(256) - share) + right * share) >> 8));
        u += 2 * du;
        places += uint16_t(2 * du);
    }
}

void FetchTexels(const Fill& fill, const RowPiece& piece, Color32* out) {
    constexpr float one = 65536;
    const Bitmap& from = *fill.pixels;
    const Area& texels = fill.texels;
    // Coordinates are integers in units of 1/65536 pixel. Half a pixel is subtracted, because the colour
    // of a pixel is that of its middle.
    auto u = int64_t((piece.u - 0.5f) * one);
    auto v = int64_t((piece.v - 0.5f) * one);
    auto du = int64_t(std::lround(piece.du * one));
    auto dv = int64_t(std::lround(piece.dv * one));

    // If the texture is drawn in its own size and on whole pixels, its pixels can be copied.
    constexpr int64_t near = one / 64;
    auto isWhole = [](int64_t coordinate) { return ((coordinate + near) & 65535) < 2 * near; };
    const bool hasOwnSize = dv == 0 && std::abs(du - 65536) < 16;
    if (hasOwnSize && isWhole(u) && isWhole(v)) {
        int64_t x = ((u + near) >> 16) + piece.skip;
        int64_t y = (v + near) >> 16;
        if (x >= texels.left && x + piece.count <= texels.right && y >= texels.top && y < texels.bottom) {
            std::memcpy(out, from.Row(int(y)) + x, size_t(piece.count) * sizeof *out);
            return;
        }
        u = (u + near) & ~65535;
        v = y << 16;
        du = 65536;
    }
    u += du * piece.skip;
    v += dv * piece.skip;

    // At the edges of the texture, neighbours must be looked up, as they may repeat or be missing.
    // Elsewhere they are simply the next pixels.
    int64_t left = int64_t(texels.left) << 16;
    int64_t right = int64_t(texels.right - 1) << 16;
    int64_t top = int64_t(texels.top) << 16;
    int64_t bottom = int64_t(texels.bottom - 1) << 16;
    auto isInside = [&](int i) {
        int64_t x = u + du * i;
        int64_t y = v + dv * i;
        return x >= left && x < right && y >= top && y < bottom;
    };
    auto wrapOrClamp = [&](int64_t i, int from, int to) {
        if (fill.repeat) return int(((i - from) % (to - from) + (to - from)) % (to - from)) + from;
        return int(std::clamp<int64_t>(i, from, to - 1));
    };
    auto mixAtEdge = [&](int i) {
        int64_t x = u + du * i;
        int64_t y = v + dv * i;
        const Color32* upper = from.Row(wrapOrClamp(y >> 16, texels.top, texels.bottom));
        const Color32* lower = from.Row(wrapOrClamp((y >> 16) + 1, texels.top, texels.bottom));
        int column = wrapOrClamp(x >> 16, texels.left, texels.right);
        int next = wrapOrClamp((x >> 16) + 1, texels.left, texels.right);
        out[i] = MixTexels(upper, lower, column, next, int(x >> 8) & 255, int(y >> 8) & 255);
    };
    int first = 0;
    int end = piece.count;
    while (first < end && !isInside(first)) mixAtEdge(first++);
    while (end > first && !isInside(end - 1)) --end;

    int64_t x = u + du * first;
    int64_t y = v + dv * first;
    const Color32* pixels = from.pixels.data();
    const size_t width = size_t(from.width);
    if (dv == 0 && du >= 0 && du <= MaxShrink * 65536 && first < end) {
        const Color32* upper = pixels + size_t(y >> 16) * width + (x >> 16);
        MixAlongRow(
            upper, upper + width, int(y >> 8) & 255, int(x & 65535), int(du), end - first, out + first);
    } else {
        // The place between the texels, in 1/65536. Vectors are faster here than numbers.
        Words4 right = uint16_t(x);
        Words8 down = uint16_t(y);
        for (int i = first; i < end; ++i) {
            const Color32* upper = pixels + size_t(y >> 16) * width + (x >> 16);
            Words8 high = ToWords(Load<Bytes8>(upper));
            Words8 low = ToWords(Load<Bytes8>(upper + width));
            const Words4 fx = right >> 8;
            const Words8 fy = down >> 8;
            Words8 both = (high * (uint16_t(256) - fy) + low * fy) >> 8;
            Words4 mixed = (both.lo * (uint16_t(256) - fx) + both.hi * fx) >> 8;
            Store(out + i, __builtin_convertvector(mixed, Bytes4));
            x += du;
            y += dv;
            right += uint16_t(du);
            down += uint16_t(dv);
        }
    }
    // These come last, because MixAlongRow may write one pixel too many.
    for (int i = end; i < piece.count; ++i) mixAtEdge(i);
}

// ---- Changing the fetched pixels ----

// Works on two pixels at a time, so there must be room for an even number.
void Tint(Color32* pixels, int count, Color32 by) {
    uint16_t r = ToFactor(by.r);
    uint16_t g = ToFactor(by.g);
    uint16_t b = ToFactor(by.b);
    uint16_t a = ToFactor(by.a);
    Words8 factors{r, g, b, a, r, g, b, a};
    for (int i = 0; i < count; i += 2) {
        Store(pixels + i, ToBytes(ToWords(Load<Bytes8>(pixels + i)) * factors >> 8));
    }
}

// Tints with a colour that changes along the row. `color` is its value `skip` pixels before the first pixel.
void Tint(Color32* pixels, int skip, int count, const std::array<float, 4>& color,
    const std::array<float, 4>& step) {
    for (int i = 0; i < count; ++i) {
        auto by = [&](uint8_t c, int n) {
            return uint8_t(c * std::clamp(color[n] + step[n] * float(skip + i), 0.f, 255.f) / 255 + 0.5f);
        };
        pixels[i] = {by(pixels[i].r, 0), by(pixels[i].g, 1), by(pixels[i].b, 2), by(pixels[i].a, 3)};
    }
}

void ApplyColorMatrix(Color32* pixels, int count, const std::array<float, 9>& m) {
    for (int i = 0; i < count; ++i) {
        auto& p = pixels[i];
        auto line = [&](int n) {
            return uint8_t(std::clamp(m[n] * p.r + m[n + 1] * p.g + m[n + 2] * p.b, 0.f, float(p.a)) + 0.5f);
        };
        p = {line(0), line(3), line(6), p.a};
    }
}

void ApplyMask(Color32* pixels, int count, const Mask& mask, int x, int y) {
    const uint8_t* row = mask.alpha.data() + size_t(y - mask.y) * mask.width;
    for (int i = 0; i < count; ++i) {
        int at = x + i - mask.x;
        uint32_t by = at < 0 || at >= mask.width ? 0 : ToFactor(row[at]);
        auto& p = pixels[i];
        p = {uint8_t(p.r * by >> 8), uint8_t(p.g * by >> 8), uint8_t(p.b * by >> 8), uint8_t(p.a * by >> 8)};
    }
}

// Fades the pixels that an edge covers only in part. `inside` grows from 0 to 1 across the edge. The loop
// starts at the edge and stops at the first pixel that is covered completely.
void FadeEdge(Color32* pixels, int count, float x, float y, const Slope& inside) {
    for (int i = 0; i < count; ++i) {
        int at = inside.dx > 0 ? i : count - 1 - i;
        float part = inside(x + float(at), y);
        if (part >= 1) return;
        auto by = uint32_t(std::max(part, 0.f) * 256);
        auto& p = pixels[at];
        p = {uint8_t(p.r * by >> 8), uint8_t(p.g * by >> 8), uint8_t(p.b * by >> 8), uint8_t(p.a * by >> 8)};
    }
}

Bytes8 BlendOver(Bytes8 above, Bytes8 below) {
    Words8 alpha = ToWords(__builtin_shufflevector(above, above, 3, 3, 3, 3, 7, 7, 7, 7));
    Words8 rest = uint16_t(256) - (alpha + (alpha >> 7));
    return __builtin_elementwise_add_sat(above, ToBytes((ToWords(below) * rest + uint16_t(128)) >> 8));
}

// `above` returns the pixels i and i + 1 that come above the target's.
void Blend(Color32* target, int count, auto&& above) {
    int i = 0;
    for (; i + 2 <= count; i += 2) Store(target + i, BlendOver(above(i), Load<Bytes8>(target + i)));
    if (i == count) return;
    Color32 last[2]{target[i], {}};
    Store(last, BlendOver(above(i), Load<Bytes8>(last)));
    target[i] = last[0];
}

// Pictures have long runs of opaque pixels, which replace what lies below, and of transparent ones, which
// change nothing. So only the other runs are blended.
void BlendRuns(Color32* target, const Color32* pixels, int count) {
    constexpr int maxLength = 64;
    for (int from = 0; from < count; from += maxLength) {
        const int length = std::min(maxLength, count - from);
        const Color32* run = pixels + from;
        uint32_t any = 0;
        uint32_t common = ~0u;
        for (int i = 0; i < length; ++i) {
            auto bits = std::bit_cast<uint32_t>(run[i]);
            any |= bits;
            common &= bits;
        }
        const bool isOpaque = std::bit_cast<Color32>(common).a == 255;
        if (isOpaque) {
            std::copy_n(run, length, target + from);
        } else if (any != 0) {
            Blend(target + from, length, [&](int i) { return Load<Bytes8>(run + i); });
        }
    }
}

// ---- Shapes ----

// How a value changes over the plane if it is va, vb and vc at three corners.
Slope SlopeOf(const Corner& a, const Corner& b, const Corner& c, float va, float vb, float vc) {
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    float dx = ((vb - va) * (c.y - a.y) - (vc - va) * (b.y - a.y)) / area;
    float dy = ((vc - va) * (b.x - a.x) - (vb - va) * (c.x - a.x)) / area;
    return {va + dx * (0.5f - a.x) + dy * (0.5f - a.y), dx, dy};
}

// What a shape looks like at each pixel.
struct Surface {
    const Fill& fill;
    Slope u{}, v{};
    bool hasOneColor = true;  // whether the whole shape has the same colour
    Color32 color;
    std::array<Slope, 4> colors{};

    Surface(const Fill& fill, const Corner& a, const Corner& b, const Corner& c)
        : fill(fill), color(a.color) {
        hasOneColor = a.color == b.color && b.color == c.color;
        auto slope = [&](auto value) { return SlopeOf(a, b, c, value(a), value(b), value(c)); };
        if (!hasOneColor) {
            colors = {slope([](auto& p) { return p.color.r; }), slope([](auto& p) { return p.color.g; }),
                slope([](auto& p) { return p.color.b; }), slope([](auto& p) { return p.color.a; })};
        }
        if (fill.pixels) {
            u = slope([](auto& p) { return p.u; });
            v = slope([](auto& p) { return p.v; });
        }
    }

    // Draws the pixels of a row from `from` up to, but not including, `to`. At `edges` they are faded.
    void DrawRow(Bitmap& target, int y, int from, int to, std::span<const Slope> edges = {}) const {
        static thread_local Color32 buffer[MaxPieceLength + 2];
        for (int next; from < to; from = next) {
            int start = from - from % MaxPieceLength;
            int skip = from - start;
            next = std::min(to, start + MaxPieceLength);
            int count = next - from;
            float x = float(start);
            float line = float(y);
            Color32* row = target.Row(y) + from;
            bool isPlainFill = !fill.pixels && hasOneColor;
            const bool hidesBelow = color.a == 255 || fill.replace;
            const bool isAltered = fill.mask || fill.effect || !edges.empty();
            if (isPlainFill && hidesBelow && !isAltered) {
                std::fill_n(row, count, color);
                continue;
            }
            if (isPlainFill && !isAltered) {
                const auto twice = std::bit_cast<Bytes8>(std::array{color, color});
                Blend(row, count, [&](int) { return twice; });
                continue;
            }
            if (fill.pixels) {
                FetchTexels(fill, {skip, count, u(x, line), v(x, line), u.dx, v.dx}, buffer);
            } else {
                std::fill_n(buffer, count, hasOneColor ? color : Color32());
            }
            if (!hasOneColor) {
                std::array<float, 4> first, step;
                for (int i = 0; i < 4; ++i) {
                    first[i] = colors[i](x, line);
                    step[i] = colors[i].dx;
                }
                Tint(buffer, skip, count, first, step);
            } else if (!isPlainFill && color != Color32()) {
                Tint(buffer, count, color);
            }
            if (fill.effect && fill.effect->recolor) ApplyColorMatrix(buffer, count, fill.effect->colors);
            if (fill.mask) ApplyMask(buffer, count, *fill.mask, from, y);
            for (auto& edge : edges) FadeEdge(buffer, count, float(from), line, edge);
            if (fill.effect && fill.effect->additive) {
                for (int i = 0; i < count; ++i) buffer[i].a = 0;
            }
            if (fill.replace) {
                std::copy_n(buffer, count, row);
            } else {
                BlendRuns(row, buffer, count);
            }
        }
    }
};

// The pixels of the target that the fill may change.
Area DrawableArea(const Bitmap& target, const Fill& fill) {
    Area area = fill.clip & Area{0, 0, target.width, target.height};
    if (auto* m = fill.mask) area = area & Area{m->x, m->y, m->x + m->width, m->y + m->height};
    return area;
}

// The first pixel whose middle isn't before this place.
int FirstPixelFrom(float place) {
    return int(std::ceil(std::clamp(place, -1e6f, 1e6f) - 0.5f));
}

void DrawTriangle(Bitmap& target, const Fill& fill, const Corner& a, const Corner& b, const Corner& c) {
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (!(std::abs(area) > 1e-6f)) return;
    Area allowed = DrawableArea(target, fill);
    const Corner* by[] = {&a, &b, &c};
    std::sort(by, by + 3, [](auto* l, auto* r) { return std::pair(l->y, l->x) < std::pair(r->y, r->x); });
    auto [top, middle, bottom] = by;
    int from = std::max(FirstPixelFrom(top->y), allowed.top);
    int to = std::min(FirstPixelFrom(bottom->y), allowed.bottom);
    if (from >= to || allowed.left >= allowed.right) return;
    Surface surface(fill, a, b, c);
    // Two triangles with a common edge calculate it from the same corners in the same order. So each
    // pixel belongs to exactly one of them.
    auto crossing = [](const Corner& p, const Corner& q, float y) {
        return p.x + (q.x - p.x) * ((y - p.y) / (q.y - p.y));
    };
    for (int y = from; y < to; ++y) {
        float line = float(y) + 0.5f;
        float one = crossing(*top, *bottom, line);
        float other = line < middle->y ? crossing(*top, *middle, line) : crossing(*middle, *bottom, line);
        int left = std::max(FirstPixelFrom(std::min(one, other)), allowed.left);
        int right = std::min(FirstPixelFrom(std::max(one, other)), allowed.right);
        if (left < right) surface.DrawRow(target, y, left, right);
    }
}

// Draws a parallelogram that stands at an angle, with smoothed edges.
void DrawTiltedQuad(Bitmap& target, const Fill& fill, const Corner* corners) {
    const Corner& a = corners[0];
    const Corner& b = corners[1];
    const Corner& c = corners[2];
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (!(std::abs(area) > 1e-6f)) return;
    Area allowed = DrawableArea(target, fill);
    auto [top, bottom] = std::minmax({a.y, b.y, c.y, corners[3].y});
    Surface surface(fill, a, b, c);
    std::array<Slope, 4> edges;  // how far inside each edge a pixel's middle lies
    std::array<Slope, 4> smooth;  // those of `edges` that are smoothed
    size_t count = 0;
    for (size_t i = 0; i < 4; ++i) {
        const Corner* p = &corners[i];
        const Corner* q = &corners[(i + 1) % 4];
        // Two shapes with a common edge calculate it from the same corner. So each pixel belongs to
        // exactly one of them.
        float side = area > 0 ? 1.f : -1.f;
        if (std::pair(q->y, q->x) < std::pair(p->y, p->x)) {
            std::swap(p, q);
            side = -side;
        }
        float length = std::max(std::hypot(q->x - p->x, q->y - p->y), 1e-6f);
        float dx = -(q->y - p->y) / length * side;
        float dy = (q->x - p->x) / length * side;
        edges[i] = {dx * (0.5f - p->x) + dy * (0.5f - p->y), dx, dy};
        if (corners[i].smooth) {
            edges[i].at += 0.5f;  // includes the pixels that the edge covers in part
            smooth[count++] = edges[i];
        }
    }
    int last = std::min(FirstPixelFrom(bottom + 1), allowed.bottom);
    for (int y = std::max(FirstPixelFrom(top - 1), allowed.top); y < last; ++y) {
        float from = float(allowed.left);
        float to = float(allowed.right);
        // Shortens the row to what lies inside all edges.
        for (auto& edge : edges) {
            float start = edge(0, float(y));
            if (std::abs(edge.dx) < 1e-5f) {
                to = start > 0 ? to : from;
            } else if (edge.dx > 0) {
                from = std::max(from, std::ceil(-start / edge.dx));
            } else {
                to = std::min(to, std::ceil(-start / edge.dx));
            }
        }
        if (from < to) surface.DrawRow(target, y, int(from), int(to), {smooth.data(), count});
    }
}

bool AreClose(float a, float b) {
    return std::abs(a - b) < 0.01f;
}

// Whether the sides of a quad are parallel to those of the screen.
bool IsUpright(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    return (AreClose(a.x, b.x) && AreClose(b.y, c.y) && AreClose(c.x, d.x) && AreClose(d.y, a.y)) ||
        (AreClose(a.y, b.y) && AreClose(b.x, c.x) && AreClose(c.y, d.y) && AreClose(d.x, a.x));
}

// The pixels whose middles lie between two opposite corners.
Area AreaBetween(const Corner& a, const Corner& c) {
    return {FirstPixelFrom(std::min(a.x, c.x)), FirstPixelFrom(std::min(a.y, c.y)),
        FirstPixelFrom(std::max(a.x, c.x)), FirstPixelFrom(std::max(a.y, c.y))};
}

void DrawQuad(Bitmap& target, const Fill& fill, const Corner* corners) {
    const Corner& a = corners[0];
    const Corner& b = corners[1];
    const Corner& c = corners[2];
    const Corner& d = corners[3];
    bool isUpright = IsUpright(a, b, c, d);
    // If the texture or the colours don't change evenly over the quad, it is drawn as two triangles.
    const bool hasEvenTexture = AreClose(a.u + c.u, b.u + d.u) && AreClose(a.v + c.v, b.v + d.v);
    auto changesEvenly = [&](auto channel) {
        return std::abs(a.color.*channel + c.color.*channel - b.color.*channel - d.color.*channel) <= 2;
    };
    const bool even = hasEvenTexture && changesEvenly(&Color32::r) && changesEvenly(&Color32::g) &&
        changesEvenly(&Color32::b) && changesEvenly(&Color32::a);
    bool isSmooth = a.smooth || b.smooth || c.smooth || d.smooth;
    const bool isParallelogram = AreClose(a.x + c.x, b.x + d.x) && AreClose(a.y + c.y, b.y + d.y);
    if (!isUpright && even && isSmooth && isParallelogram) return DrawTiltedQuad(target, fill, corners);
    if (!isUpright || !even) {
        DrawTriangle(target, fill, a, b, c);
        DrawTriangle(target, fill, c, d, a);
        return;
    }
    Area allowed = DrawableArea(target, fill) & AreaBetween(a, c);
    if (allowed.Empty()) return;
    Surface surface(fill, a, b, c);
    for (int y = allowed.top; y < allowed.bottom; ++y) {
        surface.DrawRow(target, y, allowed.left, allowed.right);
    }
}

void DrawPart(Bitmap& target, std::span<const Shapes> all, const Area& part) {
    for (auto& shapes : all) {
        Fill fill = shapes.fill;
        fill.clip = fill.clip & part;
        if (fill.clip.Empty()) continue;
        auto liesBeside = [](float low, float high, int from, int to) {
            return high < float(from) || low > float(to);
        };
        size_t step = shapes.quads ? 4 : 3;
        for (size_t i = 0; i + step <= shapes.corners.size(); i += step) {
            const Corner* c = &shapes.corners[i];
            auto [top, bottom] = std::minmax({c[0].y, c[1].y, c[2].y, c[step - 1].y});
            if (liesBeside(top, bottom, part.top, part.bottom)) continue;
            auto [left, right] = std::minmax({c[0].x, c[1].x, c[2].x, c[step - 1].x});
            if (liesBeside(left, right, part.left, part.right)) continue;
            if (shapes.quads) {
                DrawQuad(target, fill, c);
            } else {
                DrawTriangle(target, fill, c[0], c[1], c[2]);
            }
        }
    }
}

}

bool Hides(const Shapes& shapes, const Area& part) {
    auto& fill = shapes.fill;
    auto& c = shapes.corners;
    if (!shapes.quads || c.size() != 4 || fill.mask || (fill.effect && fill.effect->additive)) return false;
    if (!IsUpright(c[0], c[1], c[2], c[3]) || (AreaBetween(c[0], c[2]) & fill.clip & part) != part) {
        return false;
    }
    auto isOpaque = [](auto& seen) { return seen.a == 255; };
    if (fill.replace) return true;
    if (!std::ranges::all_of(c, isOpaque, &Corner::color)) return false;
    if (!fill.pixels) return true;
    for (int y = fill.texels.top; y < fill.texels.bottom; ++y) {
        auto* row = fill.pixels->Row(y);
        if (!std::all_of(row + fill.texels.left, row + fill.texels.right, isOpaque)) return false;
    }
    return true;
}

float ShrinkFactor(const Corner& a, const Corner& b, const Corner& c) {
    Slope u = SlopeOf(a, b, c, a.u, b.u, c.u);
    Slope v = SlopeOf(a, b, c, a.v, b.v, c.v);
    return std::max(std::hypot(u.dx, v.dx), std::hypot(u.dy, v.dy));
}

void Draw(Bitmap& target, std::span<const Shapes> all, std::span<const Area> parts) {
    struct Shared {
        std::atomic<size_t> next = 0, left;
    };
    auto shared = std::make_shared<Shared>();
    shared->left = parts.size();
    // Each thread takes the next part until none is left. A helper may begin only after Draw has
    // returned. It finds no part then, and touches nothing but `shared`.
    auto work = [shared, all, parts, &target] {
        for (size_t i = shared->next++; i < parts.size(); i = shared->next++) {
            DrawPart(target, all, parts[i]);
            const size_t left = --shared->left;
            if (left == 0) shared->left.notify_all();
        }
    };
    int64_t pixels = 0;
    for (auto& part : parts) pixels += part.Pixels();
    constexpr int64_t pixelsPerHelper = 200'000;  // pixels for each helper
    const int64_t maxHelpers = PoolSize() - 1;  // this thread draws, too, and needs a core
    for (auto helpers = std::min(pixels / pixelsPerHelper, maxHelpers); helpers > 0; --helpers) {
        RunHelperOnPool(work);
    }
    work();
    for (size_t left = shared->left; left > 0; left = shared->left) shared->left.wait(left);
}

}
