#include "match/board/view/stamp.h"

#include "match/core/board_squares.h"

namespace Lexaro {

using Corner = StampCalculateData::Corner;

StampCalculateData StampCalculateData::Calculate(
    int index, std::span<const int> validTiles, const BoardSquares& squares) {
    using enum EdgeType;
    auto has = [&](EdgeType edge) {
        int neighbor = squares.GetNeighborIndex(index, edge);
        return neighbor >= 0 && std::ranges::find(validTiles, neighbor) != validTiles.end();
    };
    auto corner = [&](EdgeType side, EdgeType upOrDown, EdgeType between) {
        bool row = has(side), column = has(upOrDown);
        if (row && column) return has(between) ? Corner::Filled : Corner::Inner;
        return row ? Corner::Row : column ? Corner::Column : Corner::Outer;
    };
    return {{corner(LEFT, UP, UP_LEFT), corner(RIGHT, UP, UP_RIGHT), corner(LEFT, DOWN, DOWN_LEFT),
        corner(RIGHT, DOWN, DOWN_RIGHT)}};
}

void StampImage::BuildMesh(VertexBuffer& mesh) {
    constexpr Vec2 sheet{340, 200}, block{100, 100}, hole{280, 100}, quarter{50, 50};
    constexpr Vec2 outwards[] = {{-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    auto area = Rect()->LocalRect(), uv = TextureArea();
    Vec2 toUv = uv.Size() * Vec2{1 / sheet.x, 1 / sheet.y};
    for (size_t i = 0; i < 4; ++i) {
        Corner corner = shape->Corners[i];
        bool row = corner != Corner::Outer && corner != Corner::Column,
             column = corner != Corner::Outer && corner != Corner::Row;
        // Where the shape goes on, the quarter is one from the block's inside; where it ends, one from its rim.
        Vec2 from = (corner == Corner::Inner ? hole : block) +
            outwards[i] * Vec2{row ? -0.5f : 1.5f, column ? -0.5f : 1.5f} * quarter;
        Vec2 to = area.Center() + outwards[i] * area.Size() / 4;
        mesh.AddQuad(Engine::Rect::Between(to - area.Size() / 4, to + area.Size() / 4),
            Engine::Rect::Between(
                uv.Min() + (from - quarter / 2) * toUv, uv.Min() + (from + quarter / 2) * toUv),
            *color);
    }
}

}
