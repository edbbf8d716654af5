#include "sdk/core/background_work.h"

#include <future>

#include "base/main_thread.h"
#include "sdk/core/logger.h"

namespace Corvane {

void BackgroundWork::ScheduleBackgroundWork(BackgroundJob job) {
    _queue.Add([current = _runningJob, job = std::move(job)]() mutable { Run(*current, job); });
}

void BackgroundWork::ScheduleBackgroundWork(Function<void()> work, Function<void()> onComplete) {
    ScheduleBackgroundWork({[work = std::move(work)](std::stop_token) { work(); }, std::move(onComplete)});
}

void BackgroundWork::Run(RunningJob& runningJob, BackgroundJob& job) {
    auto runGuarded = [&](auto call) {
        try {
            call();
        } catch (const std::exception& failure) {
            QDLogger::LogError(Concat("[BACKGROUND] Exception while running job with id :  ", job.Identifier,
                " \n ", failure.what()));
        }
    };
    std::stop_source stop;
    const int limit =
        job.MaxTimeMilliseconds > 0 ? job.MaxTimeMilliseconds : BackgroundJob().MaxTimeMilliseconds;
    {
        std::lock_guard hold(runningJob.lock);
        runningJob.stop = stop;
        runningJob.deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(limit);
    }
    runGuarded([&] { job.Work(stop.get_token()); });
    if (stop.stop_requested()) {
        QDLogger::LogError(Concat("[BACKGROUND] Timed out gracefully job with id:  ", job.Identifier));
        if (job.OnTimeExceeded) runGuarded([&] { job.OnTimeExceeded(); });
    }
    if (job.Completion) MainThread::Post(std::move(job.Completion));
}

void BackgroundWork::Update() {
    std::lock_guard hold(_runningJob->lock);
    if (std::chrono::steady_clock::now() >= _runningJob->deadline) _runningJob->stop.request_stop();
}

void BackgroundWork::GracefulShutdown() {
    auto allDone = std::make_shared<std::promise<void>>();
    _queue.Add([allDone] { allDone->set_value(); });
    allDone->get_future().wait_for(std::chrono::seconds(5));
    {
        std::lock_guard hold(_runningJob->lock);
        _runningJob->stop.request_stop();
    }
    if (!_queue.Close(std::chrono::seconds(15))) {
        QDLogger::LogError("[BACKGROUND] Worker Thread is still alive. This is serious.");
    }
}

}
