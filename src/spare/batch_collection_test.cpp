/*
 * Checks when a batch is due, by amount or by period, with times passed in rather than a real
 * clock.
 */
#include "spare/batch_collection.h"

#include <gtest/gtest.h>

using namespace Kindrel;
using Batch = std::vector<int>;

TEST(BatchCollection, ReturnsABatchWhenFullOrWhenItsTimeIsUp) {
    const DateTime start(2024, 6, 1);
    BatchCollection<int> batches;
    batches.Amount = 3;
    batches.RevertDelay = TimeSpan(0, 0, 30);
    for (int i : {1, 2, 3}) {
        // Sees 0, 1 and 2 elements, each time one too few.
        EXPECT_FALSE(batches.Take(start));
        batches.Add(i);
    }
    EXPECT_EQ(batches.Take(start), Batch({1, 2, 3}));

    batches.Add(4);
    batches.Revert(start);
    // The delay ends at exactly 30 seconds, and the returned elements come before the 4.
    EXPECT_FALSE(batches.Take(start.AddSeconds(29)));
    EXPECT_EQ(batches.Take(start.AddSeconds(30)), Batch({1, 2, 3, 4}));

    BatchCollection<int> timedBatches;
    timedBatches.Period = TimeSpan(0, 1, 0);
    timedBatches.Add(5);
    // This first call only starts the period.
    EXPECT_FALSE(timedBatches.Take(start));
    EXPECT_EQ(timedBatches.Take(start.AddMinutes(1)), Batch({5}));
    EXPECT_FALSE(timedBatches.Take(start.AddMinutes(9)));
}
