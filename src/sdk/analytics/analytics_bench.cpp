// Measures how much processor time analytics needs on all threads, until the collector has all events.
#include <benchmark/benchmark.h>

#include "base/files.h"
#include "engine/preferences.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "server/core/testing.h"

using namespace Corvane;

// The clock adds up the processor time of all threads in the process, so the sleeping below hardly
// counts. 2 s and 500,000,000 ns give 2.5.
static double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

static void TenThousandEvents(benchmark::State& state) {
    constexpr int count = 10'000;
    double processorSeconds = 0;
    for (auto _ : state) {
        Lexaro::Server::Testing::TestServer server;
        Engine::Preferences::Shared().DeleteAll();
        // Batches left by an earlier run would be sent too, and their lines would be mistaken for
        // events of this one.
        std::filesystem::remove_all(GetMountPointForLocalPersistentStorage("zintera-analytics")
                .ConvertRelativeMountPointPathToFullPath(""));
        CorvaneServiceFactory::ShutDownAll();
        // Has to be set before Start(), which already tries to connect.
        SdkService<ServiceHost>()->SetAddress(server.Url());
        SdkService<Analytics> analytics;
        analytics->Start();
        const double start = ProcessorSeconds();
        // A full store ignores new batches. So the events are sent in portions, as in a game.
        for (int sent = 0; sent < count;) {
            // The inner loop advances `sent` itself, so the portions end at 1000, 2000 and so on
            // up to 10,000.
            for (int last = sent + 1000; sent < last; ++sent) {
                analytics->Track(EventType::Game, "move",
                    {{"number", sent}, {"game", "g"}, {"word", "tiles"}, {"score", sent % 90}});
            }
            // Pausing flushes the portion and coming back sends it, without waiting for the timer
            // in Update().
            analytics->OnApplicationPause(true);
            analytics->OnApplicationPause(false);
            for (bool arrived = false; !arrived;) {
                for (int frame = 0; frame < 20; ++frame) {
                    // Twenty steps advance the frame clock by a third of a second, but last at
                    // least 100 ms in real time.
                    Frame::Step(1 / 60.0);
                    std::this_thread::sleep_for(std::chrono::milliseconds(5));
                }
                const auto reports = ReadFile(server.Folder() / "events.jsonl").value_or(Bytes());
                // Compares with "at least", because the events that Start() tracks add lines of
                // their own.
                arrived = std::ranges::count(reports, '\n') >= sent;
            }
        }
        processorSeconds += ProcessorSeconds() - start;
        CorvaneServiceFactory::ShutDownAll();
    }
    state.counters["processor time, ms"] =
        benchmark::Counter(processorSeconds * 1e3, benchmark::Counter::kAvgIterations);
}
BENCHMARK(TenThousandEvents)->Unit(benchmark::kMillisecond)->Iterations(1);
