#include "framework/binders/rounded_corners_image.h"

#include "engine/parts.h"
#include "framework/binders/register.h"

namespace Harbix {

// A point of a shape's outline, and the direction that leads away from the shape there.
struct OutlinePoint {
    Vec2 place, outwards;
};
// Goes round the shape anticlockwise, beginning on its right side.
static std::vector<OutlinePoint> Outline(const Rect& area, float radius, std::array<bool, 4> isRound) {
    constexpr int steps = 8;  // in a quarter of a circle
    constexpr float quarter = 3.14159265f / 2;
    std::vector<OutlinePoint> points;
    for (int corner = 0; corner < 4; ++corner) {  // upper right, upper left, lower left, lower right
        const float sideX = corner == 0 || corner == 3 ? 1.f : -1.f;
        const float sideY = corner < 2 ? 1.f : -1.f;
        Vec2 side{sideX, sideY};
        float r = isRound[size_t(corner)] ? radius : 0;
        Vec2 middle = area.Center() + side * (area.Size() / 2 - Vec2{r, r});
        for (int i = 0; i <= steps; ++i) {
            if (r == 0 && i != steps / 2) continue;  // a square corner has a single point
            float angle = (float(corner) + float(i) / steps) * quarter;
            Vec2 outwards{std::cos(angle), std::sin(angle)};
            points.push_back({middle + outwards * r, r == 0 ? side : outwards});
        }
    }
    return points;
}

// Fills the shape with a fan of triangles around its middle. A narrow rim around it fades out, because the
// edge would look jagged without it.
static void BuildRounded(VertexBuffer& mesh, const Rect& area, const Rect& uv, Color32 color, float radius,
    std::array<bool, 4> isRound) {
    constexpr float rimWidth = 0.75f;
    mesh.Clear();
    auto addVertex = [&](Vec2 place, Color32 color) {
        Vec2 part = (place - area.Min());
        part = {std::clamp(part.x / area.width, 0.f, 1.f), std::clamp(part.y / area.height, 0.f, 1.f)};
        mesh.AddVertex({.position = place, .color = color, .uv0 = uv.Min() + part * uv.Size(), .uv1 = part});
    };
    auto outline = Outline(area, std::clamp(radius, 0.f, std::min(area.width, area.height) / 2), isRound);
    addVertex(area.Center(), color);
    for (auto& [place, outwards] : outline) {
        addVertex(place - outwards * rimWidth, color);
        addVertex(place + outwards * rimWidth, {color.r, color.g, color.b, 0});
    }
    auto count = uint32_t(outline.size());
    for (uint32_t i = 0; i < count; ++i) {
        uint32_t inner = 1 + 2 * i;
        uint32_t next = 1 + 2 * ((i + 1) % count);
        mesh.AddTriangle(0, inner, next);
        mesh.AddTriangle(inner, inner + 1, next + 1);
        mesh.AddTriangle(next + 1, next, inner);
    }
}

template <class Picture>
void RoundedCorners<Picture>::BuildMesh(VertexBuffer& mesh) {
    Picture::BuildMesh(mesh);
    Rect uv = this->TextureArea();
    if constexpr (std::same_as<Picture, RawImage>) uv = this->uvRect;
    BuildRounded(mesh, this->Rect()->LocalRect(), uv, *this->color, AngleSize,
        {topRight, topLeft, bottomLeft, bottomRight});
}

template <class Picture>
void RoundedCorners<Picture>::Describe(PartFields& f) {
    Picture::Describe(f);
    PART_FIELDS(f, RoundedCorners, AngleSize, topLeft, topRight, bottomRight, bottomLeft);
}

void RegisterRoundedCorners() {
    REGISTER_PARTS(RoundedCornersImage, RoundedCornersRawImage);
}

}
