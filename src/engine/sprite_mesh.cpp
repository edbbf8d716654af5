/*
 * Turns a sprite and a target rectangle into textured quads and appends them to the caller's
 * vertex buffer. The whole picture comes from OuterUv, and the sliced and tiled forms cut that
 * area into parts. Stretching is also their fallback: slicing uses it when the sprite has no
 * border, tiling when the sprite has no size or too many tiles would be needed.
 */
#include "engine/sprite_mesh.h"

namespace Engine::SpriteMesh {

void AddSimple(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color) {
    // The margin that was cut off the picture stays empty.
    Vec2 fullSize = sprite.rect.Size() +
        Vec2{sprite.padding.left + sprite.padding.right, sprite.padding.bottom + sprite.padding.top};
    // One factor per axis scales picture and margin alike. With 80 pixels and 10 of padding on
    // both sides, an area 200 wide gives 2, so the quad starts at 20 and is 160 wide.
    Vec2 unit{area.width / fullSize.x, area.height / fullSize.y};
    Rect visibleArea{area.x + sprite.padding.left * unit.x, area.y + sprite.padding.bottom * unit.y,
        sprite.rect.width * unit.x, sprite.rect.height * unit.y};
    mesh.AddQuad(visibleArea, sprite.OuterUv(), color);
}

void AddSliced(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color, float pixelsPerUnit,
    bool drawsCenter) {
    Edges border = sprite.border;
    if (border == Edges()) return AddSimple(mesh, sprite, area, color);
    // If the corners don't fit, they all shrink by the same factor, so that round ones stay round.
    const float fitX = area.width * pixelsPerUnit / std::max(1e-3f, border.left + border.right);
    const float fitY = area.height * pixelsPerUnit / std::max(1e-3f, border.bottom + border.top);
    // Borders of 20 and 20 in an area 30 wide, at 1 pixel per unit, give fitX 0.75, so the corners
    // are 15 wide. The 1 keeps them from growing.
    const float scale = std::min({1.f, fitX, fitY}) / pixelsPerUnit;
    Rect uv = sprite.OuterUv();
    // The uv cuts use the unshrunk border, so a shrunken corner still shows its whole picture.
    Vec2 texel{uv.width / sprite.rect.width, uv.height / sprite.rect.height};
    float x[] = {area.x, area.x + border.left * scale, area.Max().x - border.right * scale, area.Max().x};
    float y[] = {area.y, area.y + border.bottom * scale, area.Max().y - border.top * scale, area.Max().y};
    float u[] = {uv.x, uv.x + border.left * texel.x, uv.Max().x - border.right * texel.x, uv.Max().x};
    float v[] = {uv.y, uv.y + border.bottom * texel.y, uv.Max().y - border.top * texel.y, uv.Max().y};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            // A strip collapses when its border is 0 or when the corners meet.
            const bool isEmpty = x[column + 1] - x[column] < 1e-4f || y[row + 1] - y[row] < 1e-4f;
            const bool isCenter = row == 1 && column == 1;
            if (isEmpty || (isCenter && !drawsCenter)) continue;
            mesh.AddQuad(Rect::Between({x[column], y[row]}, {x[column + 1], y[row + 1]}),
                Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]}), color);
        }
    }
}

void AddTiled(
    VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color, float pixelsPerUnit) {
    Vec2 tile = sprite.rect.Size() / pixelsPerUnit;
    constexpr float maxTiles = 20'000;
    const bool isEmpty = tile.x <= 0 || tile.y <= 0;
    // The test for emptiness comes first, because a tile of size 0 would never advance the loops
    // below.
    if (isEmpty || area.width / tile.x * (area.height / tile.y) > maxTiles) {
        return AddSimple(mesh, sprite, area, color);
    }
    Rect uv = sprite.OuterUv();
    for (float y = 0; y < area.height - 1e-3f; y += tile.y) {
        for (float x = 0; x < area.width - 1e-3f; x += tile.x) {
            // The last tiles are cut, not squeezed: an area of 100 with tiles of 40 ends with half
            // a tile and half the uv width.
            Vec2 part{std::min(1.f, (area.width - x) / tile.x), std::min(1.f, (area.height - y) / tile.y)};
            mesh.AddQuad({area.x + x, area.y + y, tile.x * part.x, tile.y * part.y},
                {uv.x, uv.y, uv.width * part.x, uv.height * part.y}, color);
        }
    }
}

}
