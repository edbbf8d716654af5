/*
 * Tests that jobs keep their order when some throw, and that closing drops the waiting ones.
 * Atomics tell the test how far the other thread has come.
 */
#include "platform/foundation/job_queue.h"

#include <gtest/gtest.h>

#include "base/main_thread.h"

using namespace Kindrel;

TEST(JobQueue, RunsJobsInOrderEvenIfSomeFail) {
    MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
    std::vector<int> order;  // needs no lock, because only one job runs at a time
    std::atomic<bool> done = false;
    JobQueue queue;
    for (int i = 0; i < 100; ++i) {
        queue.Add([&order, i] {
            order.push_back(i);
            if (i % 10 == 0) throw InvalidOperation("a job that fails");
        });
    }
    // Added last, so once it has run, all 100 jobs before it are done and `order` can be read
    // here.
    queue.Add([&] { done = true; });
    while (!done) std::this_thread::yield();
    for (int i = 0; i < 100; ++i) ASSERT_EQ(order.at(i), i);
    MainThread::SetReporter(nullptr);
}

TEST(JobQueue, ClosingWaitsForTheRunningJobAndDropsTheRest) {
    std::atomic<bool> begun = false, released = false, ran = false;
    JobQueue queue;
    queue.Add([&] {
        begun = true;
        begun.notify_all();
        released.wait(false);
    });
    queue.Add([&] { ran = true; });
    begun.wait(false);

    // The first job is still blocked, so a limit of 0 runs out. The waiting job is dropped all the
    // same.
    EXPECT_FALSE(queue.Close(std::chrono::milliseconds(0)));
    released = true;
    released.notify_all();
    EXPECT_TRUE(queue.Close(std::chrono::hours(1)));
    queue.Add([&] { ran = true; });
    EXPECT_TRUE(queue.Close(std::chrono::hours(1)));
    EXPECT_FALSE(ran);
}
