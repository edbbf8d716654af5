// Measures the whole program, from its launch to its end after one frame of the lobby. The first start on a
// device may take 2 seconds, and each later one 1 second.
#include <benchmark/benchmark.h>

#include "base/guid.h"

using namespace Base;
namespace fs = std::filesystem;

static void LaunchGame(benchmark::State& state, const fs::path& home) {
    auto quoted = [](const fs::path& path) { return '\'' + path.string() + '\''; };
    std::string command =
        Concat("XDG_DATA_HOME=", quoted(home / "data"), " XDG_CACHE_HOME=", quoted(home / "cache"), ' ',
            quoted(fs::read_symlink("/proc/self/exe").parent_path() / "lexaro"),
            " --size 549x975 --frames 1 --screenshot ", quoted(home / "lobby.png"), " >/dev/null 2>&1");
    if (std::system(command.c_str()) != 0) state.SkipWithError("The client does not get through its start");
}

static void Start(benchmark::State& state, bool first) {
    fs::path homes = fs::temp_directory_path() / Guid::New().Digits();
    int device = 0;
    for (auto _ : state) {
        state.PauseTiming();
        fs::path home = homes / std::to_string(device++);
        if (!first) LaunchGame(state, home);
        state.ResumeTiming();
        LaunchGame(state, home);
    }
    std::error_code stillInUse;
    fs::remove_all(homes, stillInUse);
}
BENCHMARK_CAPTURE(Start, first, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK_CAPTURE(Start, second, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
