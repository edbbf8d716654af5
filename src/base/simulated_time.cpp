#include "base/simulated_time.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include "base/exception.h"

namespace Base {

using Ticks = std::atomic<int64_t>;
static std::atomic<Ticks*> shared;

std::optional<TimeSpan> SimulatedTime::Elapsed() {
    Ticks* ticks = shared;
    return ticks ? std::optional(TimeSpan(*ticks)) : std::nullopt;
}

SimulatedTime::SimulatedTime(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    int opened = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    void* place = ftruncate(opened, sizeof(Ticks)) == 0
        ? mmap(nullptr, sizeof(Ticks), PROT_READ | PROT_WRITE, MAP_SHARED, opened, 0)
        : MAP_FAILED;
    close(opened);
    if (place == MAP_FAILED) throw IoError("Cannot keep the time in " + file.string());
    shared = static_cast<Ticks*>(place);
}

// The memory stays mapped, because another thread may be reading it.
SimulatedTime::~SimulatedTime() {
    shared = nullptr;
}

void SimulatedTime::Advance(TimeSpan span) {
    *shared += span.Ticks();
}

}
