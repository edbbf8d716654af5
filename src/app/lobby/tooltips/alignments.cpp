/*
 * Finds the part of the screen a point lies in by halving twice: QuarterIndexOf picks a quarter of
 * the screen, then GetAlignment runs it again within that quarter to pick a cell. The results come
 * from the Quarters table, whose rows and cells must keep the order that QuarterIndexOf counts in.
 * Points exactly on a dividing line have no index and get a fallback.
 */
#include "app/lobby/tooltips/alignments.h"

namespace Lexaro {

using enum Alignment;

namespace {

// A quarter of the screen. It has four cells: lower left, lower right, upper left, upper right.
struct Quarter {
    Alignment corner;
    Alignment cells[4], cellsWithoutCenter[4];
};
constexpr Quarter Quarters[] = {
    {BOTTOM_LEFT, {BOTTOM_LEFT, BOTTOM_CENTER, LEFT_CENTER, CENTER},
        {BOTTOM_LEFT, BOTTOM_LEFT, LEFT_CENTER, BOTTOM_CENTER}},
    {BOTTOM_RIGHT, {BOTTOM_CENTER, BOTTOM_RIGHT, CENTER, RIGHT_CENTER},
        {BOTTOM_RIGHT, BOTTOM_RIGHT, BOTTOM_RIGHT, RIGHT_CENTER}},
    {TOP_LEFT, {LEFT_CENTER, CENTER, TOP_LEFT, TOP_CENTER}, {LEFT_CENTER, BOTTOM_LEFT, TOP_LEFT, TOP_LEFT}},
    {TOP_RIGHT, {CENTER, RIGHT_CENTER, TOP_CENTER, TOP_RIGHT},
        {BOTTOM_RIGHT, RIGHT_CENTER, TOP_RIGHT, TOP_RIGHT}},
};

// The index of a quarter in the order above. Empty if the point lies exactly between two quarters.
std::optional<int> QuarterIndexOf(Vec2 point, Vec2 size) {
    const Vec2 middle = size / 2;
    if (point.x == middle.x || point.y == middle.y) return {};
    // Right adds 1 and upper adds 2: on a 400 x 800 screen, {250, 750} gives 3, the TOP_RIGHT row.
    return (point.x > middle.x) + 2 * (point.y > middle.y);
}

}

Alignment Alignments::GetSquareAlignment(Vec2 point, Vec2 screen) {
    auto quarter = QuarterIndexOf(point, screen);
    return quarter ? Quarters[*quarter].corner : CENTER;
}

Alignment Alignments::GetAlignment(Vec2 point, Vec2 screen, bool ignoreCenter) {
    auto index = QuarterIndexOf(point, screen);
    if (!index) return CENTER;
    const Vec2 half = screen / 2;
    // Odd indices are the right quarters, and 2 and 3 the upper ones. {250, 750} becomes {50, 350}
    // within its quarter, which is cell 2, TOP_CENTER.
    const float left = *index % 2 ? half.x : 0;
    const float bottom = *index / 2 ? half.y : 0;
    const Vec2 pointInQuarter = point - Vec2{left, bottom};
    auto& quarter = Quarters[*index];
    auto cell = QuarterIndexOf(pointInQuarter, half);
    if (!cell) return quarter.corner;
    auto& cells = ignoreCenter ? quarter.cellsWithoutCenter : quarter.cells;
    return cells[*cell];
}

Alignment Alignments::GetHorizontalAlignment(float x, float width) {
    // The exact middle counts as right here; there is no CENTER.
    return x < width / 2 ? LEFT_CENTER : RIGHT_CENTER;
}
Alignment Alignments::GetVerticalAlignment(float y, float height) {
    return y < height / 2 ? BOTTOM_CENTER : TOP_CENTER;
}

}
