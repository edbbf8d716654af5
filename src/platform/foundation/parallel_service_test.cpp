/*
 * Queues a task that succeeds and one that throws, and runs posted work on the main thread until
 * both are destroyed. The counts belong to the test, because they must outlive the tasks.
 */
#include "platform/foundation/api/parallel_service.h"

#include <gtest/gtest.h>

#include "base/main_thread.h"

using namespace Kindrel;

namespace {

struct Task : IParallelTask {
    std::atomic<int>& destroyedCount;
    bool fails;
    bool hasWorked = false;
    int& completedCount;
    Task(std::atomic<int>& destroyedCount, int& completedCount, bool fails)
        : destroyedCount(destroyedCount), fails(fails), completedCount(completedCount) {}
    ~Task() override {
        EXPECT_TRUE(MainThread::IsCurrent());
        ++destroyedCount;
    }
    void Work() override {
        if (fails) throw InvalidOperation("no answer");
        hasWorked = true;
    }
    // Adds 1 only if Work() has finished before, so the count also checks the order.
    void Complete() override { completedCount += hasWorked; }
};

}

TEST(ParallelService, CompletesOnTheMainThreadUnlessTheWorkFailed) {
    MainThread::RunPostedWork();
    // The failing task reports its exception, which is expected here. The reporter is reset at the
    // end.
    MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
    // The loop waits for this count, because the failed task never completes but is still
    // destroyed.
    std::atomic<int> destroyedCount = 0;
    int completedCount = 0;
    ParallelService service;
    service.QueueWork(Make<Task>(destroyedCount, completedCount, /*fails=*/false));
    service.QueueWork(Make<Task>(destroyedCount, completedCount, /*fails=*/true));
    while (destroyedCount < 2) MainThread::RunPostedWork();
    EXPECT_EQ(completedCount, 1);
    MainThread::SetReporter(nullptr);
}
