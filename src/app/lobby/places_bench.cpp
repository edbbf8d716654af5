// Measures how long the lobby's pages take, from the request to the tenth frame. The client is started again
// for each measurement, so it has not shown the page yet.
#include <benchmark/benchmark.h>

#include "app/startup/testing.h"
#include "engine/display.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;

static void OpenPage(benchmark::State& state, NavigationViews page) {
    RunningGame game;
    for (auto _ : state) {
        state.PauseTiming();
        game.Quit();
        game.Start();
        game.Wait(2);
        state.ResumeTiming();
        Service<INavigationService>()->Navigate(page);
        for (int frame = 0; frame < 10; ++frame) {
            game.Frame();
            benchmark::DoNotOptimize(&Engine::Display::Picture());
        }
    }
}
BENCHMARK_CAPTURE(OpenPage, store, NavigationViews::LOBBY_STORE)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
BENCHMARK_CAPTURE(OpenPage, events, NavigationViews::LOBBY_EVENTS)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
BENCHMARK_CAPTURE(OpenPage, quests, NavigationViews::LOBBY_CHALLENGES)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
BENCHMARK_CAPTURE(OpenPage, rooms, NavigationViews::LOBBY_GAME_ROOMS)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
