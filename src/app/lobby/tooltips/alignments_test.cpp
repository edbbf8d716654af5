/*
 * Checks the alignment functions against a table of points on one screen, then the horizontal and
 * vertical ones at their boundary. Each point is tried with GetSquareAlignment and with
 * GetAlignment, both with and without the centre.
 */
#include "app/lobby/tooltips/alignments.h"

#include <gtest/gtest.h>

using namespace Lexaro;
using enum Alignment;

TEST(Alignments, TellWhereOnTheScreenAPointLies) {
    // With this size, quarters meet at x = 200 and y = 400, and cells at x = 100 and 300 and y =
    // 200 and 600. A point on one of these lines tests a tie.
    constexpr Vec2 screen{400, 800};
    struct {
        Vec2 point;
        Alignment corner, any, withoutCenter;
    } cases[] = {
        {{50, 50}, BOTTOM_LEFT, BOTTOM_LEFT, BOTTOM_LEFT},
        {{150, 50}, BOTTOM_LEFT, BOTTOM_CENTER, BOTTOM_LEFT},
        {{150, 300}, BOTTOM_LEFT, CENTER, BOTTOM_CENTER},
        {{350, 300}, BOTTOM_RIGHT, RIGHT_CENTER, RIGHT_CENTER},
        {{50, 500}, TOP_LEFT, LEFT_CENTER, LEFT_CENTER}, {{250, 750}, TOP_RIGHT, TOP_CENTER, TOP_RIGHT},
        {{350, 750}, TOP_RIGHT, TOP_RIGHT, TOP_RIGHT},
        {{100, 300}, BOTTOM_LEFT, BOTTOM_LEFT, BOTTOM_LEFT},  // between two cells of a quarter
        {{200, 50}, CENTER, CENTER, CENTER},                  // between two quarters
    };
    // The trace names the point when an expectation fails.
    for (auto& [point, corner, any, withoutCenter] : cases) {
        SCOPED_TRACE(testing::Message() << point.x << ", " << point.y);
        EXPECT_EQ(Alignments::GetSquareAlignment(point, screen), corner);
        EXPECT_EQ(Alignments::GetAlignment(point, screen, false), any);
        EXPECT_EQ(Alignments::GetAlignment(point, screen, true), withoutCenter);
    }
    EXPECT_EQ(Alignments::GetHorizontalAlignment(199, 400), LEFT_CENTER);
    EXPECT_EQ(Alignments::GetHorizontalAlignment(200, 400), RIGHT_CENTER);
    EXPECT_EQ(Alignments::GetVerticalAlignment(399, 800), BOTTOM_CENTER);
    EXPECT_EQ(Alignments::GetVerticalAlignment(400, 800), TOP_CENTER);
}
