/*
 * Joins the squares of a group into one shape without any square knowing the whole. Calculate
 * classifies the four corners of a square by its neighbours in the group, and BuildMesh draws a
 * quarter of the square for each corner from the matching spot of the sprite.
 */
#include "match/board/view/stamp.h"

#include "match/core/board_squares.h"

namespace Lexaro {

using Corner = StampCalculateData::Corner;

StampCalculateData StampCalculateData::Calculate(
    int index, std::span<const int> group, const BoardSquares& squares) {
    using enum EdgeType;
    auto isInGroup = [&](EdgeType edge) {
        int neighbor = squares.GetNeighborIndex(index, edge);
        // Beyond the edge of the board the index is negative, which counts as outside the group.
        return neighbor >= 0 && std::ranges::find(group, neighbor) != group.end();
    };
    auto corner = [&](EdgeType side, EdgeType upOrDown, EdgeType between) {
        const bool row = isInGroup(side);
        const bool column = isInGroup(upOrDown);
        // The diagonal neighbour matters only if both direct ones are in the group.
        if (row && column) return isInGroup(between) ? Corner::Filled : Corner::Inner;
        if (row) return Corner::Row;
        return column ? Corner::Column : Corner::Outer;
    };
    return {{corner(LEFT, UP, UP_LEFT), corner(RIGHT, UP, UP_RIGHT), corner(LEFT, DOWN, DOWN_LEFT),
        corner(RIGHT, DOWN, DOWN_RIGHT)}};
}

void StampImage::BuildMesh(VertexBuffer& mesh) {
    constexpr Vec2 sheet{340, 200}, block{100, 100}, hole{280, 100}, quarter{50, 50};
    constexpr Vec2 outwards[] = {{-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    const auto area = Rect()->LocalRect();
    const auto uv = TextureArea();
    const Vec2 toUv = uv.Size() * Vec2{1 / sheet.x, 1 / sheet.y};
    for (size_t i = 0; i < 4; ++i) {
        const Corner corner = shape->Corners[i];
        const bool row = corner != Corner::Outer && corner != Corner::Column;
        const bool column = corner != Corner::Outer && corner != Corner::Row;
        // Where the group goes on, this quarter comes from inside the block, otherwise from its edge.
        const float x = row ? -0.5f : 1.5f;
        const float y = column ? -0.5f : 1.5f;
        const Vec2 middle = corner == Corner::Inner ? hole : block;
        // The top left quarter, if outer, is centred at (100 - 75, 100 + 75) = (25, 175), the
        // sheet's corner. If filled, it is centred at (125, 75), inside the block.
        const Vec2 from = middle + outwards[i] * Vec2{x, y} * quarter;
        const Vec2 to = area.Center() + outwards[i] * area.Size() / 4;
        mesh.AddQuad(Engine::Rect::Between(to - area.Size() / 4, to + area.Size() / 4),
            Engine::Rect::Between(
                uv.Min() + (from - quarter / 2) * toUv, uv.Min() + (from + quarter / 2) * toUv),
            *color);
    }
}

}
