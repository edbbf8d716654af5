#include "server/core/keep_doing.h"

#include "platform/foundation/log.h"

namespace Lexaro::Server {

void KeepDoing(double seconds, std::function<void()> work) {
    std::thread([pause = std::chrono::duration<double>(seconds), work = std::move(work)] {
        for (;; std::this_thread::sleep_for(pause)) {
            try {
                work();
            } catch (const std::exception& failure) {
                Log::Error(failure);
            }
        }
    }).detach();
}

}
