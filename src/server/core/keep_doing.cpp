/*
 * Loops forever on a detached thread, which nothing can stop or wait for, so whatever the work
 * refers to must live as long as the process.
 */
#include "server/core/keep_doing.h"

#include "platform/foundation/log.h"

namespace Lexaro::Server {

void KeepDoing(double seconds, std::function<void()> work, int rest) {
    std::thread([pause = std::chrono::duration<double>(seconds), work = std::move(work), rest] {
        using Clock = std::chrono::steady_clock;
        for (;;) {
            const auto began = Clock::now();
            try {
                work();
            } catch (const std::exception& failure) {
                Log::Error(failure);
            }
            // With a pause of 3 and a rest of 4, a run of 2 seconds is followed by 8 seconds of
            // sleep, and a run of 0.5 seconds by 3.
            std::this_thread::sleep_for(
                std::max<std::chrono::duration<double>>(pause, rest * (Clock::now() - began)));
        }
    }).detach();
}

}
