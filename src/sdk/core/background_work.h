// The SDK's worker: jobs run beside the main thread, one at a time, each with a limit. What is due on the main thread
// goes there by MainThread::Post.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/job_queue.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

struct BackgroundJob {
    Function<void(std::stop_token)> Work;
    Function<void()> Completion = nullptr;  // afterwards on the main thread, also when the work failed
    Text Identifier = nullptr;  // names the job in the log
    Function<void()> OnTimeExceeded = nullptr;  // on the worker
    // then the work is asked to stop; nothing else runs until it has
    int MaxTimeMilliseconds = 10000;
};

class BackgroundWork : public IServiceBehaviour {
public:
    int Priority() const override { return 10000; }
    void Update() override;  // watches the limit

    void ScheduleBackgroundWork(BackgroundJob job);  // any thread
    void ScheduleBackgroundWork(Function<void()> work, Function<void()> onComplete = nullptr);

    // For the program's end: gives what waits a few seconds, then stops the job under way and drops the others.
    void GracefulShutdown();

private:
    struct Current {
        std::mutex lock;
        std::stop_source stop{std::nostopstate};
        std::chrono::steady_clock::time_point end;
    };
    static void Run(Current& current, BackgroundJob& job);

    std::shared_ptr<Current> _current = std::make_shared<Current>();
    JobQueue _queue;
};

}
