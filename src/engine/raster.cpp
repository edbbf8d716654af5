#include "engine/raster.h"

#include "base/pool.h"

namespace Engine::Raster {

namespace {

// One or two pixels at once, as bytes and as wider numbers to calculate with. Factors go from 0 to 256.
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

Words8 Wide(Bytes8 v) {
    return __builtin_convertvector(v, Words8);
}
Bytes8 Narrow(Words8 v) {
    return __builtin_convertvector(v, Bytes8);
}
constexpr uint16_t Factor(uint8_t c) {
    return uint16_t(c + (c >> 7));
}

constexpr int Longest = 256;  // pixels worked on at a time: they stay in the nearest cache

// A piece of a row, and how the texture changes along it. All is reckoned from a multiple of Longest on, so that a pixel
// comes out the same whether the whole picture is drawn or a part of it.
struct Piece {
    int skip, count;  // the first pixel, from there, and how many
    float u, v, du, dv;  // at the middle of the one reckoned from; per pixel
};

// A value that changes evenly over the plane.
struct Slope {
    float at, dx, dy;  // at the pixel 0, 0's middle
    float operator()(float x, float y) const { return at + dx * x + dy * y; }
};

// ---- Fetching: count pixels of the texture into `out` ----

Color32 Mix(const Color32* upper, const Color32* lower, int i, int j, int fx, int fy) {
    Words4 a = __builtin_convertvector(Load<Bytes4>(upper + i), Words4),
           b = __builtin_convertvector(Load<Bytes4>(upper + j), Words4);
    Words4 c = __builtin_convertvector(Load<Bytes4>(lower + i), Words4),
           d = __builtin_convertvector(Load<Bytes4>(lower + j), Words4);
    Words4 left = (a * uint16_t(256 - fy) + c * uint16_t(fy)) >> 8,
           right = (b * uint16_t(256 - fy) + d * uint16_t(fy)) >> 8;
    Words4 mixed = (left * uint16_t(256 - fx) + right * uint16_t(fx)) >> 8;
    return std::bit_cast<Color32>(__builtin_convertvector(mixed, Bytes4));
}

void Fetch(const Fill& fill, const Piece& piece, Color32* out) {
    constexpr float one = 65536;
    const Bitmap& from = *fill.pixels;
    const Area& texels = fill.texels;
    // Texels' middles lie at halves: sample (u - 0.5) between its two neighbours.
    auto u = int64_t((piece.u - 0.5f) * one), v = int64_t((piece.v - 0.5f) * one);
    auto du = int64_t(std::lround(piece.du * one)), dv = int64_t(std::lround(piece.dv * one));

    constexpr int64_t near = one / 64;
    if (dv == 0 && std::abs(du - 65536) < 16 && ((u + near) & 65535) < 2 * near &&
        ((v + near) & 65535) < 2 * near) {
        int64_t x = ((u + near) >> 16) + piece.skip, y = (v + near) >> 16;  // pixel for pixel
        if (x >= texels.left && x + piece.count <= texels.right && y >= texels.top && y < texels.bottom) {
            std::memcpy(out, from.Row(int(y)) + x, size_t(piece.count) * sizeof *out);
            return;
        }
        u = (u + near) & ~65535, v = y << 16, du = 65536;
    }
    u += du * piece.skip, v += dv * piece.skip;

    // Near the edges neighbours must be looked for; in between they are simply the next ones.
    int64_t left = int64_t(texels.left) << 16, right = int64_t(texels.right - 1) << 16;
    int64_t top = int64_t(texels.top) << 16, bottom = int64_t(texels.bottom - 1) << 16;
    auto inside = [&](int i) {
        int64_t x = u + du * i, y = v + dv * i;
        return x >= left && x < right && y >= top && y < bottom;
    };
    auto place = [&](int64_t i, int from, int to) {
        if (fill.repeat) return int(((i - from) % (to - from) + (to - from)) % (to - from)) + from;
        return int(std::clamp<int64_t>(i, from, to - 1));
    };
    auto careful = [&](int i) {
        int64_t x = u + du * i, y = v + dv * i;
        const Color32* upper = from.Row(place(y >> 16, texels.top, texels.bottom));
        const Color32* lower = from.Row(place((y >> 16) + 1, texels.top, texels.bottom));
        int column = place(x >> 16, texels.left, texels.right),
            next = place((x >> 16) + 1, texels.left, texels.right);
        out[i] = Mix(upper, lower, column, next, int(x >> 8) & 255, int(y >> 8) & 255);
    };
    int first = 0, end = piece.count;
    while (first < end && !inside(first)) careful(first++);
    while (end > first && !inside(end - 1)) careful(--end);

    const Color32* pixels = from.pixels.data();
    const size_t width = size_t(from.width);
    u += du * first, v += dv * first;
    for (int i = first; i < end; ++i, u += du, v += dv) {
        const Color32* upper = pixels + size_t(v >> 16) * width + (u >> 16);
        auto fx = uint16_t((u >> 8) & 255), fy = uint16_t((v >> 8) & 255);
        Words8 high = Wide(Load<Bytes8>(upper)), low = Wide(Load<Bytes8>(upper + width));
        Words8 both = (high * uint16_t(256 - fy) + low * fy) >> 8;
        Words4 mixed = (both.lo * uint16_t(256 - fx) + both.hi * fx) >> 8;
        Store(out + i, __builtin_convertvector(mixed, Bytes4));
    }
}

// ---- What is done to the fetched pixels; buffers have room for whole pairs ----

void Tint(Color32* pixels, int count, Color32 by) {
    uint16_t r = Factor(by.r), g = Factor(by.g), b = Factor(by.b), a = Factor(by.a);
    Words8 factors{r, g, b, a, r, g, b, a};
    for (int i = 0; i < count; i += 2) {
        Store(pixels + i, Narrow(Wide(Load<Bytes8>(pixels + i)) * factors >> 8));
    }
}

void Tint(Color32* pixels, int skip, int count, const std::array<float, 4>& color,
    const std::array<float, 4>& step) {
    for (int i = 0; i < count; ++i) {
        auto by = [&](uint8_t c, int n) {
            return uint8_t(c * std::clamp(color[n] + step[n] * float(skip + i), 0.f, 255.f) / 255 + 0.5f);
        };
        pixels[i] = {by(pixels[i].r, 0), by(pixels[i].g, 1), by(pixels[i].b, 2), by(pixels[i].a, 3)};
    }
}

void Recolor(Color32* pixels, int count, const std::array<float, 9>& m) {
    for (int i = 0; i < count; ++i) {
        auto& p = pixels[i];
        auto line = [&](int n) {
            return uint8_t(std::clamp(m[n] * p.r + m[n + 1] * p.g + m[n + 2] * p.b, 0.f, float(p.a)) + 0.5f);
        };
        p = {line(0), line(3), line(6), p.a};
    }
}

void Cut(Color32* pixels, int count, const Mask& mask, int x, int y) {
    const uint8_t* row = mask.alpha.data() + size_t(y - mask.y) * mask.width;
    for (int i = 0; i < count; ++i) {
        int at = x + i - mask.x;
        uint32_t by = at < 0 || at >= mask.width ? 0 : Factor(row[at]);
        auto& p = pixels[i];
        p = {uint8_t(p.r * by >> 8), uint8_t(p.g * by >> 8), uint8_t(p.b * by >> 8), uint8_t(p.a * by >> 8)};
    }
}

// What an edge covers in part. `inside` grows from 0 to 1 across it.
void Fade(Color32* pixels, int count, float x, float y, const Slope& inside) {
    for (int i = 0; i < count; ++i) {
        int at = inside.dx > 0 ? i : count - 1 - i;
        float part = inside(x + float(at), y);
        if (part >= 1) return;
        auto by = uint32_t(std::max(part, 0.f) * 256);
        auto& p = pixels[at];
        p = {uint8_t(p.r * by >> 8), uint8_t(p.g * by >> 8), uint8_t(p.b * by >> 8), uint8_t(p.a * by >> 8)};
    }
}

Bytes8 Over(Bytes8 above, Bytes8 below) {
    Words8 alpha = Wide(__builtin_shufflevector(above, above, 3, 3, 3, 3, 7, 7, 7, 7));
    Words8 rest = uint16_t(256) - (alpha + (alpha >> 7));
    return __builtin_elementwise_add_sat(above, Narrow((Wide(below) * rest + uint16_t(128)) >> 8));
}

void Blend(Color32* target, const Color32* pixels, int count) {
    int i = 0;
    for (; i + 2 <= count; i += 2) {
        Store(target + i, Over(Load<Bytes8>(pixels + i), Load<Bytes8>(target + i)));
    }
    if (i == count) return;
    Color32 last[2]{target[i], {}};
    Store(last, Over(Load<Bytes8>(pixels + i), Load<Bytes8>(last)));
    target[i] = last[0];
}

// ---- Shapes ----

Slope SlopeOf(const Corner& a, const Corner& b, const Corner& c, float va, float vb, float vc) {
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    float dx = ((vb - va) * (c.y - a.y) - (vc - va) * (b.y - a.y)) / area;
    float dy = ((vc - va) * (b.x - a.x) - (vb - va) * (c.x - a.x)) / area;
    return {va + dx * (0.5f - a.x) + dy * (0.5f - a.y), dx, dy};
}

struct Surface {
    const Fill& fill;
    Slope u{}, v{};
    bool plain = true;  // one colour
    Color32 color;
    std::array<Slope, 4> colors{};

    Surface(const Fill& fill, const Corner& a, const Corner& b, const Corner& c)
        : fill(fill), color(a.color) {
        plain = a.color == b.color && b.color == c.color;
        auto slope = [&](auto value) { return SlopeOf(a, b, c, value(a), value(b), value(c)); };
        if (!plain) {
            colors = {slope([](auto& p) { return p.color.r; }), slope([](auto& p) { return p.color.g; }),
                slope([](auto& p) { return p.color.b; }), slope([](auto& p) { return p.color.a; })};
        }
        if (fill.pixels) u = slope([](auto& p) { return p.u; }), v = slope([](auto& p) { return p.v; });
    }

    void Row(Bitmap& target, int y, int from, int to, std::span<const Slope> edges = {}) const {
        static thread_local Color32 buffer[Longest + 2];
        for (int next; from < to; from = next) {
            int start = from - from % Longest, skip = from - start;
            next = std::min(to, start + Longest);
            int count = next - from;
            float x = float(start), line = float(y);
            Color32* row = target.Row(y) + from;
            bool bare = !fill.pixels && plain;
            if (bare && (color.a == 255 || fill.replace) && !fill.mask && !fill.effect && edges.empty()) {
                std::fill_n(row, count, color);
                continue;
            }
            if (fill.pixels) {
                Fetch(fill, {skip, count, u(x, line), v(x, line), u.dx, v.dx}, buffer);
            } else {
                std::fill_n(buffer, count, plain ? color : Color32());
            }
            if (!plain) {
                std::array<float, 4> first, step;
                for (int i = 0; i < 4; ++i) first[i] = colors[i](x, line), step[i] = colors[i].dx;
                Tint(buffer, skip, count, first, step);
            } else if (!bare && color != Color32()) {
                Tint(buffer, count, color);
            }
            if (fill.effect && fill.effect->recolor) Recolor(buffer, count, fill.effect->colors);
            if (fill.mask) Cut(buffer, count, *fill.mask, from, y);
            for (auto& edge : edges) Fade(buffer, count, float(from), line, edge);
            if (fill.effect && fill.effect->additive) {
                for (int i = 0; i < count; ++i) buffer[i].a = 0;
            }
            Blend(row, buffer, count);
        }
    }
};

Area Allowed(const Bitmap& target, const Fill& fill) {
    Area area = fill.clip & Area{0, 0, target.width, target.height};
    if (auto* m = fill.mask) area = area & Area{m->x, m->y, m->x + m->width, m->y + m->height};
    return area;
}

// The first pixel whose middle is not before this place.
int FirstFrom(float place) {
    return int(std::ceil(std::clamp(place, -1e6f, 1e6f) - 0.5f));
}

void Triangle(Bitmap& target, const Fill& fill, const Corner& a, const Corner& b, const Corner& c) {
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (!(std::abs(area) > 1e-6f)) return;
    Area allowed = Allowed(target, fill);
    const Corner* by[] = {&a, &b, &c};
    std::sort(by, by + 3, [](auto* l, auto* r) { return std::pair(l->y, l->x) < std::pair(r->y, r->x); });
    auto [top, middle, bottom] = by;
    int from = std::max(FirstFrom(top->y), allowed.top), to = std::min(FirstFrom(bottom->y), allowed.bottom);
    if (from >= to || allowed.left >= allowed.right) return;
    Surface surface(fill, a, b, c);
    // Neighbours share an edge's two corners in this same order: each pixel belongs to exactly one of them.
    auto crossing = [](const Corner& p, const Corner& q, float y) {
        return p.x + (q.x - p.x) * ((y - p.y) / (q.y - p.y));
    };
    for (int y = from; y < to; ++y) {
        float line = float(y) + 0.5f;
        float one = crossing(*top, *bottom, line);
        float other = line < middle->y ? crossing(*top, *middle, line) : crossing(*middle, *bottom, line);
        int left = std::max(FirstFrom(std::min(one, other)), allowed.left);
        int right = std::min(FirstFrom(std::max(one, other)), allowed.right);
        if (left < right) surface.Row(target, y, left, right);
    }
}

// A parallelogram that stands at an angle.
void TiltedQuad(Bitmap& target, const Fill& fill, const Corner* corners) {
    const Corner &a = corners[0], &b = corners[1], &c = corners[2];
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (!(std::abs(area) > 1e-6f)) return;
    Area allowed = Allowed(target, fill);
    auto [top, bottom] = std::minmax({a.y, b.y, c.y, corners[3].y});
    Surface surface(fill, a, b, c);
    std::array<Slope, 4> edges, smooth;  // how far inside a pixel lies, and half a pixel more
    size_t count = 0;
    for (size_t i = 0; i < 4; ++i) {
        const Corner *p = &corners[i], *q = &corners[(i + 1) % 4];
        // Neighbours reckon from the same corner: each pixel at a common edge belongs to exactly one of them.
        float side = area > 0 ? 1.f : -1.f;
        if (std::pair(q->y, q->x) < std::pair(p->y, p->x)) std::swap(p, q), side = -side;
        float length = std::max(std::hypot(q->x - p->x, q->y - p->y), 1e-6f);
        float dx = -(q->y - p->y) / length * side, dy = (q->x - p->x) / length * side;
        edges[i] = {dx * (0.5f - p->x) + dy * (0.5f - p->y), dx, dy};
        if (corners[i].smooth) edges[i].at += 0.5f, smooth[count++] = edges[i];
    }
    int last = std::min(FirstFrom(bottom + 1), allowed.bottom);
    for (int y = std::max(FirstFrom(top - 1), allowed.top); y < last; ++y) {
        float from = float(allowed.left), to = float(allowed.right);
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
        if (from < to) surface.Row(target, y, int(from), int(to), {smooth.data(), count});
    }
}

bool Same(float a, float b) {
    return std::abs(a - b) < 0.01f;
}

bool Upright(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    return (Same(a.x, b.x) && Same(b.y, c.y) && Same(c.x, d.x) && Same(d.y, a.y)) ||
        (Same(a.y, b.y) && Same(b.x, c.x) && Same(c.y, d.y) && Same(d.x, a.x));
}

Area Between(const Corner& a, const Corner& c) {
    return {FirstFrom(std::min(a.x, c.x)), FirstFrom(std::min(a.y, c.y)), FirstFrom(std::max(a.x, c.x)),
        FirstFrom(std::max(a.y, c.y))};
}

void Quad(Bitmap& target, const Fill& fill, const Corner* corners) {
    const Corner &a = corners[0], &b = corners[1], &c = corners[2], &d = corners[3];
    bool upright = Upright(a, b, c, d);
    bool even = Same(a.u + c.u, b.u + d.u) && Same(a.v + c.v, b.v + d.v);
    auto balanced = [&](auto channel) {
        return std::abs(a.color.*channel + c.color.*channel - b.color.*channel - d.color.*channel) <= 2;
    };
    even = even && balanced(&Color32::r) && balanced(&Color32::g) && balanced(&Color32::b) &&
        balanced(&Color32::a);
    bool smooth = a.smooth || b.smooth || c.smooth || d.smooth;
    if (!upright && even && smooth && Same(a.x + c.x, b.x + d.x) && Same(a.y + c.y, b.y + d.y)) {
        return TiltedQuad(target, fill, corners);
    }
    if (!upright || !even) {
        Triangle(target, fill, a, b, c);
        Triangle(target, fill, c, d, a);
        return;
    }
    Area allowed = Allowed(target, fill) & Between(a, c);
    if (allowed.Empty()) return;
    Surface surface(fill, a, b, c);
    for (int y = allowed.top; y < allowed.bottom; ++y) surface.Row(target, y, allowed.left, allowed.right);
}

void DrawPart(Bitmap& target, std::span<const Shapes> all, const Area& part) {
    for (auto& shapes : all) {
        Fill fill = shapes.fill;
        fill.clip = fill.clip & part;
        if (fill.clip.Empty()) continue;
        auto beside = [](float low, float high, int from, int to) {
            return high < float(from) || low > float(to);
        };
        size_t step = shapes.quads ? 4 : 3;
        for (size_t i = 0; i + step <= shapes.corners.size(); i += step) {
            const Corner* c = &shapes.corners[i];
            auto [top, bottom] = std::minmax({c[0].y, c[1].y, c[2].y, c[step - 1].y});
            if (beside(top, bottom, part.top, part.bottom)) continue;
            auto [left, right] = std::minmax({c[0].x, c[1].x, c[2].x, c[step - 1].x});
            if (beside(left, right, part.left, part.right)) continue;
            if (shapes.quads) {
                Quad(target, fill, c);
            } else {
                Triangle(target, fill, c[0], c[1], c[2]);
            }
        }
    }
}

}

bool Hides(const Shapes& shapes, const Area& part) {
    auto& fill = shapes.fill;
    auto& c = shapes.corners;
    if (!shapes.quads || c.size() != 4 || fill.mask || (fill.effect && fill.effect->additive)) return false;
    if (!Upright(c[0], c[1], c[2], c[3]) || (Between(c[0], c[2]) & fill.clip & part) != part) return false;
    auto full = [](auto& seen) { return seen.a == 255; };
    if (fill.replace || !std::ranges::all_of(c, full, &Corner::color)) return fill.replace;
    for (int y = fill.texels.top; fill.pixels && y < fill.texels.bottom; ++y) {
        auto* row = fill.pixels->Row(y);
        if (!std::all_of(row + fill.texels.left, row + fill.texels.right, full)) return false;
    }
    return true;
}

float Shrink(const Corner& a, const Corner& b, const Corner& c) {
    Slope u = SlopeOf(a, b, c, a.u, b.u, c.u), v = SlopeOf(a, b, c, a.v, b.v, c.v);
    return std::max(std::hypot(u.dx, v.dx), std::hypot(u.dy, v.dy));
}

void Draw(Bitmap& target, std::span<const Shapes> all, std::span<const Area> parts) {
    struct Shared {
        std::atomic<size_t> next = 0, left;
    };
    auto shared = std::make_shared<Shared>();
    shared->left = parts.size();
    // Whoever has time takes the next part. A helper that comes late finds none and touches nothing else.
    auto work = [shared, all, parts, &target] {
        for (size_t i; (i = shared->next++) < parts.size();) {
            DrawPart(target, all, parts[i]);
            if (--shared->left == 0) shared->left.notify_all();
        }
    };
    int64_t pixels = 0;
    for (auto& part : parts) pixels += part.Pixels();
    constexpr int64_t worthHelp = 200'000;
    for (auto helpers = std::min<int64_t>(pixels / worthHelp, 3); helpers > 0; --helpers) HelpOnPool(work);
    work();
    for (size_t left; (left = shared->left) > 0;) shared->left.wait(left);
}

}
