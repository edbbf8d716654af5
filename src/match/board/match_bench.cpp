#include <benchmark/benchmark.h>

#include "engine/display.h"
#include "engine/input.h"
#include "framework/shell/api/navigation_service.h"
#include "match/board/manager/board_manager.h"
#include "match/board/testing.h"
#include "platform/games/game_queries.h"
#include "rules/play/rack_tiles.h"

using namespace Lexaro;

namespace {

constexpr int MiddleSquare = 112;

// Starts a match and plays so many rounds, in which both players lay a word. Returns the game's ID.
Text OpenMiddleGame(RunningMatch& match, int rounds = 6) {
    match.StartMatch();
    for (int round = 0; round < rounds && !match.Board().IsGameOver(); ++round) {
        if (!match.LayWord()) break;
        match.Tap("Play");
        match.AwaitState(BoardManagerStates::SYNC);
        match.AwaitTurn();
    }
    return match.Board().GameId();
}

double ResidentMegabytes() {
    constexpr double pageBytes = 4096;
    constexpr double megabyte = 1 << 20;
    double pages = 0, residentPages = 0;
    std::ifstream("/proc/self/statm") >> pages >> residentPages;
    return residentPages * pageBytes / megabyte;
}

}

// Measures frames, with their drawing. Before each frame, `step` moves the pointer.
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
        if (frame == 0) {
            Input::Post({Input::Event::Down, Input::Mouse, RunningMatch::PositionOf(TileLayer::RACK, 3)});
        }
        Vec2 around{std::cos(float(frame) / 20), std::sin(float(frame) / 20)};
        Input::Post({Input::Event::Move, Input::Mouse,
            RunningMatch::PositionOf(TileLayer::BOARD, MiddleSquare) + around * 200});
    });
}
// Should take 2 ms at most.
BENCHMARK(DragTile)->Args({540, 960})->Args({1920, 1080})->Unit(benchmark::kMillisecond)->Iterations(600);

static void ZoomBoard(benchmark::State& state) {
    TimeFrames(state, [](int frame) {
        if (frame == 0) {
            Input::Post(
                {Input::Event::Move, Input::Mouse, RunningMatch::PositionOf(TileLayer::BOARD, MiddleSquare)});
        }
        if (frame % 12 == 0) Input::Post({Input::Event::Wheel, Input::Mouse, {0, frame % 24 ? -1.f : 1.f}});
    });
}
BENCHMARK(ZoomBoard)
    ->Args({540, 960})
    ->Args({1920, 1080})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->UseRealTime();

// Measures what happens when the player lays the last tile of a word: the rules check the word, and the score
// bubble, the outline, the header and the footer show the result.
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

// Measures a typed letter or Backspace on a crowded board, with two blanks on the rack: the whole word is
// read again, its tiles are laid, and the result is shown.
static void TypeLetter(benchmark::State& state) {
    RunningMatch match;
    OpenMiddleGame(match, 13);
    auto game = DeepCopy(match.Board().Rules().Game);
    PlayerOf(*GetParcel<ClassicLexaroDataParcel>(game->Data), OwnUserId())->Rack = {
        "e", "a", "r", "s", "t", " ", " "};
    match.ShowGame(game);
    match.AwaitRack();
    auto& typing = static_cast<BoardManager&>(match.Manager()).Typing;
    constexpr std::string_view keys = "reasting<<<<<<<<unrest<<<<<<stare<<<<<";
    for (size_t at = 0; auto _ : state) {
        const char key = keys[at++ % keys.size()];
        typing.OnKeystroke(
            key == '<' ? Keystroke{.key = Key::Backspace} : Keystroke{.text = std::string(1, key)});
        state.PauseTiming();
        match.Frame();
        state.ResumeTiming();
    }
    state.counters["tiles"] = double(match.Board().Rules().Classic->BoardState->Tiles().size());
}
// Should take far less than a frame.
BENCHMARK(TypeLetter)->Unit(benchmark::kMillisecond)->Iterations(380);

// Measures the way from the lobby to the first picture of a match, in a client that hasn't shown a match yet.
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
        match.WaitUntil([&] { return match.IsOnBoard(); });
        match.Frame();
        benchmark::DoNotOptimize(&Display::Picture());
    }
    state.counters["megabytes"] = ResidentMegabytes();
}
BENCHMARK(EnterGame)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();
