#include "platform/foundation/api/parallel_service.h"

#include <gtest/gtest.h>

#include "base/main_thread.h"

using namespace Kindrel;

namespace {

struct Task : IParallelTask {
    std::atomic<int>& gone;
    bool fails;
    bool worked = false;
    int& completed;
    Task(std::atomic<int>& gone, int& completed, bool fails)
        : gone(gone), fails(fails), completed(completed) {}
    ~Task() override {
        EXPECT_TRUE(MainThread::IsCurrent());
        ++gone;
    }
    void Work() override {
        if (fails) throw InvalidOperation("no answer");
        worked = true;
    }
    void Complete() override { completed += worked; }
};

}

TEST(ParallelService, CompletesOnTheMainThreadUnlessTheWorkFailed) {
    MainThread::RunPosted();
    MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
    std::atomic<int> gone = 0;
    int completed = 0;
    ParallelService service;
    service.QueueWork(Make<Task>(gone, completed, /*fails=*/false));
    service.QueueWork(Make<Task>(gone, completed, /*fails=*/true));
    while (gone < 2) MainThread::RunPosted();
    EXPECT_EQ(completed, 1);
    MainThread::SetReporter(nullptr);
}
