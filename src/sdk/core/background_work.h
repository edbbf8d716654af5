// Runs the SDK's jobs on a background thread, one after the other. Each has a time limit. A job can use
// MainThread::Post for what must happen on the main thread.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/job_queue.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

struct BackgroundJob {
    Function<void(std::stop_token)> Work;
    // Called on the main thread after the work, even if it has failed.
    Function<void()> Completion = nullptr;
    Text Identifier = nullptr;  // names the job in the log
    // Called on the background thread after work that has taken too long.
    Function<void()> OnTimeExceeded = nullptr;
    // After this time, the work is asked to stop. The next job begins only when it has.
    int MaxTimeMilliseconds = 10000;
};

class BackgroundWork : public IServiceBehaviour {
public:
    int Priority() const override { return 10000; }
    void Update() override;  // checks the time limit

    void ScheduleBackgroundWork(BackgroundJob job);  // any thread may call this
    void ScheduleBackgroundWork(Function<void()> work, Function<void()> onComplete = nullptr);

    // Called at the program's end. Waits a few seconds for the jobs, then asks the running one to
    // stop, and drops the others.
    void GracefulShutdown();

private:
    // The running job.
    struct RunningJob {
        std::mutex lock;
        std::stop_source stop{std::nostopstate};
        std::chrono::steady_clock::time_point deadline;
    };
    static void Run(RunningJob& runningJob, BackgroundJob& job);

    std::shared_ptr<RunningJob> _runningJob = std::make_shared<RunningJob>();
    JobQueue _queue;
};

}
