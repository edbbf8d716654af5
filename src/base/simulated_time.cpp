/*
 * Keeps a tick count in a file mapped as shared memory, so that processes which map the same file
 * see the same time.
 */
#include "base/simulated_time.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include "base/exception.h"

namespace Base {

using Ticks = std::atomic<int64_t>;
static std::atomic<Ticks*> sharedTicks;

std::optional<TimeSpan> SimulatedTime::Elapsed() {
    // Read once, so that the destructor can't clear the pointer between the check and the use.
    Ticks* ticks = sharedTicks;
    return ticks ? std::optional(TimeSpan(*ticks)) : std::nullopt;
}

SimulatedTime::SimulatedTime(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    int descriptor = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    // A new file is filled with zeros, so time starts at 0, while an existing count is kept. If
    // open has failed, ftruncate fails too and leads to the IoError.
    void* memory = ftruncate(descriptor, sizeof(Ticks)) == 0
        ? mmap(nullptr, sizeof(Ticks), PROT_READ | PROT_WRITE, MAP_SHARED, descriptor, 0)
        : MAP_FAILED;
    close(descriptor);
    if (memory == MAP_FAILED) throw IoError("Cannot keep the time in " + file.string());
    sharedTicks = static_cast<Ticks*>(memory);
}

// The memory stays mapped, because another thread may be reading it.
SimulatedTime::~SimulatedTime() {
    sharedTicks = nullptr;
}

void SimulatedTime::Advance(TimeSpan span) {
    *sharedTicks += span.Ticks();
}

}
