/*
 * Checks that the order of insertion survives changes and removals, and how duplicate and missing
 * keys are treated.
 */
#include "base/ordered_map.h"

#include <gtest/gtest.h>

#include "base/text.h"

using namespace Base;

// Compares the map with a plain list of pairs, while both grow, shrink and grow again.
TEST(OrderedMap, BehavesLikeAListOfPairs) {
    OrderedMap<Text, int> map;
    std::vector<std::pair<Text, int>> list;
    // The fixed seed makes each run repeat the same steps, so a step number in a failure can be
    // reproduced.
    std::minstd_rand random(7);
    for (int step = 0; step < 4000; ++step) {
        Text key = std::to_string(random() % 40);
        auto found = std::ranges::find(list, key, &std::pair<Text, int>::first);
        // Switches every 500 steps. With 40 keys the map tends towards 30 entries while growing
        // and 10 while shrinking, so erased slots pile up and the index has to be rebuilt.
        bool shrinking = step / 500 % 2;
        if (random() % 4 < (shrinking ? 3u : 1u)) {
            EXPECT_EQ(map.Remove(key), found != list.end());
            if (found != list.end()) list.erase(found);
        } else {
            map[key] = step;
            if (found != list.end()) {
                // A key that is there already keeps its position; only a new one goes to the end.
                found->second = step;
            } else {
                list.push_back({key, step});
            }
        }
        ASSERT_TRUE(std::ranges::equal(map, list)) << step;
        ASSERT_EQ(map.Contains(key), std::ranges::count(list, key, &std::pair<Text, int>::first) == 1)
            << step;
    }
}

TEST(OrderedMap, RefusesDuplicatesAndMissingKeys) {
    OrderedMap<int, int> map{{1, 2}, {3, 4}, {1, 5}};
    // The second value for key 1 replaces the 2 but stays in front of key 3.
    EXPECT_EQ(map.Values(), (std::vector<int>{5, 4}));
    EXPECT_EQ(map, (OrderedMap<int, int>{{3, 4}, {1, 5}}));
    EXPECT_THROW(map.Add(3, 0), InvalidArgument);
    EXPECT_THROW(map.At(2), KeyNotFound);
    EXPECT_EQ(map.Get(2, 9), 9);
    OrderedSet<int> set{3, 1, 3};
    EXPECT_FALSE(set.Add(1));
    EXPECT_EQ(set, (OrderedSet<int>{1, 3}));
    EXPECT_EQ(*set.begin(), 3);
}
