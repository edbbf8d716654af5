#include "sdk/core/background_work.h"

#include <future>

#include "base/main_thread.h"
#include "sdk/core/logger.h"

namespace Corvane {

void BackgroundWork::ScheduleBackgroundWork(BackgroundJob job) {
    _queue.Add([current = _current, job = std::move(job)]() mutable { Run(*current, job); });
}

void BackgroundWork::ScheduleBackgroundWork(Function<void()> work, Function<void()> onComplete) {
    ScheduleBackgroundWork({[work = std::move(work)](std::stop_token) { work(); }, std::move(onComplete)});
}

void BackgroundWork::Run(Current& current, BackgroundJob& job) {
    auto guarded = [&](auto call) {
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
        std::lock_guard hold(current.lock);
        current.stop = stop;
        current.end = std::chrono::steady_clock::now() + std::chrono::milliseconds(limit);
    }
    guarded([&] { job.Work(stop.get_token()); });
    if (stop.stop_requested()) {
        QDLogger::LogError(Concat("[BACKGROUND] Timed out gracefully job with id:  ", job.Identifier));
        if (job.OnTimeExceeded) guarded([&] { job.OnTimeExceeded(); });
    }
    if (job.Completion) MainThread::Post(std::move(job.Completion));
}

void BackgroundWork::Update() {
    std::lock_guard hold(_current->lock);
    if (std::chrono::steady_clock::now() >= _current->end) _current->stop.request_stop();
}

void BackgroundWork::GracefulShutdown() {
    auto last = std::make_shared<std::promise<void>>();
    _queue.Add([last] { last->set_value(); });
    last->get_future().wait_for(std::chrono::seconds(5));
    {
        std::lock_guard hold(_current->lock);
        _current->stop.request_stop();
    }
    if (!_queue.Close(std::chrono::seconds(15))) {
        QDLogger::LogError("[BACKGROUND] Worker Thread is still alive. This is serious.");
    }
}

}
