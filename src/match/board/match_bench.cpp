#include <benchmark/benchmark.h>

#include "engine/display.h"
#include "engine/input.h"
#include "framework/shell/api/navigation_service.h"
#include "match/board/testing.h"

using namespace Lexaro;

namespace {

// Six words on each side are on the board.
Text OpenMiddleGame(RunningMatch& match) {
    match.Open();
    for (int round = 0; round < 6 && match.LayWord(); ++round) {
        match.Tap("Play");
        match.AwaitState(BoardManagerStates::SYNC);
        match.AwaitTurn();
    }
    return match.Board().GameId();
}

double ResidentMegabytes() {
    double size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * 4096 / (1 << 20);
}

}

// Frames with their pictures; before each, `step` moves the pointer.
template <class Step>
static void TimeFrames(benchmark::State& state, Step step) {
    RunningMatch match;
    OpenMiddleGame(match);
    Display::OpenHidden(int(state.range(0)), int(state.range(1)));
    match.Wait(0.5);
    for (int frame = 0; auto _ : state) {
        step(frame++);
        App::Step(1 / 60.0);
        benchmark::DoNotOptimize(Display::Picture());
    }
}

static void DragTile(benchmark::State& state) {
    TimeFrames(state, [](int frame) {
        if (frame == 0) Input::Post({Input::Event::Down, Input::Mouse, RunningMatch::At(TileLayer::RACK, 3)});
        Vec2 around{std::cos(float(frame) / 20), std::sin(float(frame) / 20)};
        Input::Post({Input::Event::Move, Input::Mouse, RunningMatch::At(TileLayer::BOARD, 112) + around * 200});
    });
}
BENCHMARK(DragTile)->Args({540, 960})->Args({1920, 1080})->Unit(benchmark::kMillisecond)->Iterations(600);  // at most 2 ms

static void ZoomBoard(benchmark::State& state) {
    TimeFrames(state, [](int frame) {
        if (frame == 0) Input::Post({Input::Event::Move, Input::Mouse, RunningMatch::At(TileLayer::BOARD, 112)});
        if (frame % 12 == 0) Input::Post({Input::Event::Wheel, Input::Mouse, {0, frame % 24 ? -1.f : 1.f}});
    });
}
BENCHMARK(ZoomBoard)->Args({540, 960})->Args({1920, 1080})->Unit(benchmark::kMillisecond)->Iterations(240)->UseRealTime();

// A word's last tile is put down: the rules' answer, and all that bubble, outline, header and footer make of it.
static void PreviewAfterDrop(benchmark::State& state) {
    RunningMatch match;
    OpenMiddleGame(match);
    match.LayWord();
    auto tile = match.Board().Tiles.GetBoardPlayableTiles().back();
    for (int square = tile->Index; auto _ : state) {
        state.PauseTiming();
        tile->DragStart();
        match.Frame();
        state.ResumeTiming();
        tile->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
    }
}
BENCHMARK(PreviewAfterDrop)->Unit(benchmark::kMillisecond)->Iterations(200);

// From the request in the lobby to the first picture of the intro, in a client that has shown no board yet.
static void EnterGame(benchmark::State& state) {
    RunningMatch match;
    auto id = OpenMiddleGame(match);
    for (auto _ : state) {
        state.PauseTiming();
        match.Quit();
        match.Start();
        match.Wait(1);
        state.ResumeTiming();
        Service<INavigationService>()->NavigateToGame(Service<IGameDataService>()->GetGameById(id));
        match.Until([&] { return match.IsOnBoard(); });
        match.Frame();
        benchmark::DoNotOptimize(&Display::Picture());
    }
    state.counters["megabytes"] = ResidentMegabytes();
}
BENCHMARK(EnterGame)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();
