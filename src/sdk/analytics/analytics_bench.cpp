// What it costs the client to report: processor time on all its threads, from an event to the collector's receipt.
#include <benchmark/benchmark.h>

#include "base/files.h"
#include "engine/preferences.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "server/core/testing.h"

using namespace Corvane;

static double ProcessorSeconds() {
    timespec used{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &used);
    return double(used.tv_sec) + double(used.tv_nsec) * 1e-9;
}

static void TenThousandEvents(benchmark::State& state) {
    constexpr int count = 10'000;
    double used = 0;
    for (auto _ : state) {
        Lexaro::Server::Testing::TestServer server;
        Engine::Preferences::Shared().DeleteAll();
        std::filesystem::remove_all(GetMountPointForLocalPersistentStorage("zintera-analytics").ConvertRelativeMountPointPathToFullPath(""));
        CorvaneServiceFactory::ShutDownAll();
        CorvaneServiceFactory::GetService<ServiceHost>()->Found(server.Url());
        auto analytics = CorvaneServiceFactory::GetService<Analytics>();
        analytics->Start();
        const double before = ProcessorSeconds();
        for (int i = 0; i < count; ++i) {
            analytics->Track(EventType::Game, "move", {{"number", i}, {"game", "g"}, {"word", "tiles"}, {"score", i % 90}});
            if (i % 50 == 0) Frame::Step(1 / 60.0);
        }
        for (bool arrived = false; !arrived;) {
            for (int frame = 0; frame < 60; ++frame) {
                Frame::Step(1 / 60.0);
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
            const auto reports = ReadFile(server.Folder() / "events.jsonl").value_or(Bytes());
            arrived = std::ranges::count(reports, '\n') >= count;
        }
        used += ProcessorSeconds() - before;
        CorvaneServiceFactory::ShutDownAll();
    }
    state.counters["processor time, ms"] = benchmark::Counter(used * 1e3, benchmark::Counter::kAvgIterations);
}
BENCHMARK(TenThousandEvents)->Unit(benchmark::kMillisecond)->Iterations(1);
