/*
 * Loops in a detached thread that nothing stops or joins, so whatever `work` refers to must live
 * as long as the process.
 */
#include "server/core/repeated_task.h"

#include "platform/foundation/log.h"

namespace Lexaro::Server {

void KeepDoing(double pauseSeconds, std::function<void()> work, int pauseFactor) {
    std::thread([pauseSeconds, work = std::move(work), pauseFactor] {
        using Clock = std::chrono::steady_clock;
        using Seconds = std::chrono::duration<double>;
        for (;;) {
            const auto start = Clock::now();
            try {
                work();
            } catch (const std::exception& failure) {
                Log::Error(failure);
            }
            // Failed runs count, too: with a factor of 9, a run of 2 seconds brings a pause of at
            // least 18.
            const Seconds minPause = pauseFactor * (Clock::now() - start);
            std::this_thread::sleep_for(std::max(Seconds(pauseSeconds), minPause));
        }
    }).detach();
}

}
