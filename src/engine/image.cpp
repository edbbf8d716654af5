/*
 * Turns the settings of picture components into meshes. BuildMesh settles the area, shrinking it
 * to the picture's proportions if wanted, and lets SpriteMesh or AddQuad write the vertices. For a
 * partly filled image, KeepFilledPart then takes these vertices out again and puts back only
 * pieces cut from them. The cuts go by uv1 and not by position, so they don't depend on the size
 * of the rectangle.
 */
#include "engine/image.h"

#include "engine/node.h"
#include "engine/sprite_mesh.h"

namespace Engine {

Ref<Texture> Image::MainTexture() const {
    return *sprite ? (*sprite)->texture : nullptr;
}
Rect Image::TextureArea() const {
    // Inside the class, Rect is a method, so the type needs its namespace.
    return *sprite ? (*sprite)->OuterUv() : Engine::Rect{0, 0, 1, 1};
}

void Image::SetNativeSize() {
    if (*sprite) Rect()->SetSize((*sprite)->Size());
}

std::optional<float> Image::NaturalSize(int axis) {
    if (!*sprite || *type != Type::Simple) return std::nullopt;
    Vec2 size = (*sprite)->Size();
    return axis == 0 ? size.x : size.y;
}

// The largest rectangle with these proportions that fits into the area. The pivot says where it lies there.
static Rect FitInto(Rect area, Vec2 proportions, Vec2 pivot) {
    // Also prevents a division by zero for a picture without size.
    if (proportions.x <= 0 || proportions.y <= 0) return area;
    // The tighter side decides. An area of 200×100 and proportions of 50×50 give min(4, 2) = 2, so
    // a size of 100×100. With a pivot of 0.5, 50 units stay free at the left and right.
    float scale = std::min(area.width / proportions.x, area.height / proportions.y);
    Vec2 size = proportions * scale;
    return {
        area.x + (area.width - size.x) * pivot.x, area.y + (area.height - size.y) * pivot.y, size.x, size.y};
}

static Vertex Interpolate(const Vertex& a, const Vertex& b, float t) {
    // Whatever isn't blended below comes from a.
    Vertex v = a;
    v.position = Lerp(a.position, b.position, t);
    v.uv0 = Lerp(a.uv0, b.uv0, t);
    v.uv1 = Lerp(a.uv1, b.uv1, t);
    return v;
}

// Cuts a shape along a straight line and keeps the part where side(uv1) ≥ 0. uv1 is a vertex's place within
// the whole picture, from 0 to 1.
static std::vector<Vertex> CutShape(const std::vector<Vertex>& shape, auto side) {
    std::vector<Vertex> rest;
    for (size_t i = 0; i < shape.size(); ++i) {
        auto& a = shape[i];
        auto& b = shape[(i + 1) % shape.size()];
        const float from = side(a.uv1);
        const float to = side(b.uv1);
        if (from >= 0) rest.push_back(a);
        // The edge crosses the line here. The signs differ, so the divisor can't be 0. From 0.3 to
        // −0.1, the crossing lies at 0.3 / 0.4 = 0.75 of the way.
        if ((from >= 0) != (to >= 0)) rest.push_back(Interpolate(a, b, from / (from - to)));
    }
    return rest;
}

static void AddShape(VertexBuffer& mesh, const std::vector<Vertex>& shape) {
    auto first = uint32_t(mesh.VertexCount());
    for (auto& v : shape) mesh.AddVertex(v);
    if (shape.size() == 4) {  // in AddQuad's order, because upright quads are drawn faster
        mesh.AddTriangle(first, first + 1, first + 2);
        return mesh.AddTriangle(first + 2, first + 3, first);
    }
    // A fan around the first vertex, which needs a convex shape. Fewer than three vertices give no
    // triangle.
    for (uint32_t i = 2; i < shape.size(); ++i) mesh.AddTriangle(first, first + i - 1, first + i);
}

static void KeepFilledPart(
    VertexBuffer& mesh, Image::FillMethod method, int origin, bool clockwise, float amount) {
    // Must happen before Clear. The vertices are then read as the corners of one outline, in their
    // order.
    auto whole = std::move(mesh.vertices);
    mesh.Clear();
    if (amount <= 0) return;
    if (method == Image::FillMethod::Horizontal) {
        return AddShape(
            mesh, CutShape(whole, [&](Vec2 p) { return origin == 0 ? amount - p.x : p.x - (1 - amount); }));
    }
    if (method == Image::FillMethod::Vertical) {
        return AddShape(
            mesh, CutShape(whole, [&](Vec2 p) { return origin == 0 ? amount - p.y : p.y - (1 - amount); }));
    }
    // Goes around the middle, from the direction of the origin. Each quarter is cut out of the picture
    // along its two sides; the last one may be smaller.
    constexpr float quarter = 3.14159265f / 2;
    const float turn = clockwise ? -1 : 1;
    // Origin 0 gives −90°, which is straight down, and each further origin a quarter more,
    // counterclockwise.
    const float start = (float(origin) - 1) * quarter;
    const float sweep = amount * 4 * quarter;
    // An amount of 0.6 is 2.4 quarters: two whole pieces and one of 0.4. The small tolerance keeps
    // rounding from adding a sliver.
    for (float swept = 0; swept < sweep - 1e-4f; swept += quarter) {
        const float from = start + turn * swept;
        const float to = start + turn * std::min(swept + quarter, sweep);
        auto sideOfRay = [&](float angle, float sign) {
            return [=](Vec2 p) {
                // A cross product: positive if p lies counterclockwise of the ray from the middle.
                // The sign picks the side to keep.
                return sign * (std::cos(angle) * (p.y - 0.5f) - std::sin(angle) * (p.x - 0.5f));
            };
        };
        AddShape(mesh, CutShape(CutShape(whole, sideOfRay(from, turn)), sideOfRay(to, -turn)));
    }
}

void Image::BuildMesh(VertexBuffer& mesh) {
    Engine::Rect area = Rect()->LocalRect();
    auto* picture = sprite->Get();
    if (!picture) {
        mesh.AddQuad(area, {0, 0, 1, 1}, *color);
    } else {
        if (*preserveAspect && *type != Type::Sliced && *type != Type::Tiled) {
            area = FitInto(area, picture->Size(), Rect()->pivot);
        }
        float pixels = picture->pixelsPerUnit * pixelsPerUnitMultiplier;
        switch (*type) {
            case Type::Sliced: SpriteMesh::AddSliced(mesh, *picture, area, *color, pixels, fillCenter); break;
            case Type::Tiled: SpriteMesh::AddTiled(mesh, *picture, area, *color, pixels); break;
            // Filled pictures come here too, and are cut below.
            default: SpriteMesh::AddSimple(mesh, *picture, area, *color);
        }
    }
    // Applies without a sprite as well: then the plain coloured rectangle is cut.
    if (*type == Type::Filled && *fillAmount < 1) {
        KeepFilledPart(mesh, fillMethod, fillOrigin, fillClockwise, fillAmount);
    }
}

void RawImage::BuildMesh(VertexBuffer& mesh) {
    auto area = Rect()->LocalRect();
    if (*preserveAspect && *texture) area = FitInto(area, (*texture)->Size(), Rect()->pivot);
    mesh.AddQuad(area, uvRect, *color);
}

}
