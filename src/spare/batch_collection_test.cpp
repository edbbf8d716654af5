#include "spare/batch_collection.h"

#include <gtest/gtest.h>

using namespace Kindrel;
using Batch = std::vector<int>;

TEST(BatchCollection, ReturnsABatchWhenFullOrWhenItsTimeIsUp) {
    const DateTime start(2024, 6, 1);
    BatchCollection<int> things;
    things.Amount = 3;
    things.RevertDelay = TimeSpan(0, 0, 30);
    for (int i : {1, 2, 3}) {
        EXPECT_FALSE(things.Take(start));
        things.Add(i);
    }
    EXPECT_EQ(things.Take(start), Batch({1, 2, 3}));

    things.Add(4);
    things.Revert(start);
    EXPECT_FALSE(things.Take(start.AddSeconds(29)));
    EXPECT_EQ(things.Take(start.AddSeconds(30)), Batch({1, 2, 3, 4}));

    BatchCollection<int> timed;
    timed.Period = TimeSpan(0, 1, 0);
    timed.Add(5);
    EXPECT_FALSE(timed.Take(start));
    EXPECT_EQ(timed.Take(start.AddMinutes(1)), Batch({5}));
    EXPECT_FALSE(timed.Take(start.AddMinutes(9)));
}
