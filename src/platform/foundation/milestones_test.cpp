/*
 * Checks which steps count as reached and which is next, and that Distances undoes WithValues.
 */
#include "platform/foundation/milestones.h"

#include <gtest/gtest.h>

using namespace Kindrel;
using Steps = std::vector<std::pair<char, int>>;

TEST(Milestones, AreReachedAtTheirValue) {
    // Unsorted and with two steps at 20, to show that the result is sorted and that equal values
    // keep their order.
    const Steps steps{{'c', 30}, {'a', 10}, {'b', 20}, {'B', 20}};
    const auto at = [](auto& step) { return step.second; };
    EXPECT_EQ(Milestones::Reached(steps, at, {}, 20), (Steps{{'a', 10}, {'b', 20}, {'B', 20}}));
    EXPECT_EQ(Milestones::Reached(steps, at, 20, 30), (Steps{{'c', 30}}));
    EXPECT_EQ(Milestones::Next(steps, at, 10)->first, 'b');
    EXPECT_EQ(Milestones::Next(steps, at, 30), nullptr);

    const std::vector<int> distances{10, 5, 7};
    const auto placed = Milestones::WithValues(distances, std::identity());
    // The values are running sums: 10, 10 + 5 = 15, 15 + 7 = 22.
    EXPECT_EQ(placed, (std::vector<std::pair<int, int>>{{10, 10}, {5, 15}, {7, 22}}));
    const auto back = Milestones::Distances(placed, at);
    for (size_t i = 0; i < distances.size(); ++i) EXPECT_EQ(back[i].second, distances[i]);
}
