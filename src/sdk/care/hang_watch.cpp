#include "sdk/care/hang_watch.h"

namespace Corvane {

void HangWatch::Watch(const std::stop_token& stop) {
    // wait_for needs a mutex, though there is no data to protect.
    std::mutex mutex;
    std::unique_lock hold(mutex);
    std::condition_variable_any end;
    bool isReported = false;
    while (!end.wait_for(hold, stop, _maxFrameTime / 5, [&] { return stop.stop_requested(); })) {
        const bool hangs = Clock::now() - _lastFrame.load() > _maxFrameTime;
        if (hangs && !isReported) {
            // The report has no context, no metadata and no group.
            _reports->NotifyErrorReport({"ANR", "The program no longer answers", "error", {}, {}, {}});
        }
        isReported = hangs;
    }
}

}
