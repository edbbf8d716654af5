#include "sdk/care/hang_watch.h"

namespace Corvane {

void HangWatch::Watch(const std::stop_token& over) {
    std::mutex nobodysElse;
    std::unique_lock hold(nobodysElse);
    std::condition_variable_any end;
    for (bool isTold = false;
        !end.wait_for(hold, over, _patience / 5, [&] { return over.stop_requested(); });) {
        const bool hangs = Clock::now() - _lastFrame.load() > _patience;
        if (hangs && !isTold) {
            _reports->NotifyErrorReport({"ANR", "The program no longer answers", "error", {}, {}, {}}, {});
        }
        isTold = hangs;
    }
}

}
