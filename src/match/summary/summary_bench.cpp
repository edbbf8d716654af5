#include <benchmark/benchmark.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/node.h"
#include "match/board/testing.h"
#include "match/summary/match_summary_vm.h"
#include "match/summary/summary_builder.h"

using namespace Lexaro;

// Measures the frames of a won match's summary, in which rays turn and confetti falls. A picture is drawn for
// each frame.
static void CelebrateWin(benchmark::State& state) {
    RunningMatch match;
    match.StartMatch();
    for (int round = 0; round < 2 && match.LayWord(); ++round) {
        match.Tap("Play");
        match.AwaitState(BoardManagerStates::SYNC);
        match.AwaitTurn();
    }
    match.ChooseInMenu({"Resign", "ConfirmResign"});
    auto& screen = *match.AwaitNode("MatchSummaryVM").Get<MatchSummaryVM>();
    auto won = BuildMatchSummary(*match.Board().Rules().Game);
    won->WinState = MatchSummaryWinStates::WIN;
    screen.Bind(won);
    match.AwaitNode("Win");

    Display::OpenHidden(540, 960);
    for (auto _ : state) {
        App::Step(1 / 60.0);
        benchmark::DoNotOptimize(Display::Picture());
    }
}
BENCHMARK(CelebrateWin)->Unit(benchmark::kMillisecond)->Iterations(180)->UseRealTime();
