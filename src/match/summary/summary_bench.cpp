#include <benchmark/benchmark.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/node.h"
#include "framework/shell/api/navigation_service.h"
#include "match/board/testing.h"
#include "match/summary/match_history.h"
#include "match/summary/match_summary_vm.h"
#include "match/summary/summary_builder.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/game_queries.h"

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

// Measures the list of past matches: how long the main thread takes when the matches arrive, and when the
// player looks at the duels and returns. The tenth match is a duel.
static void PastMatches(benchmark::State& state) {
    RunningGame game;
    game.Start();
    game.Wait(2);
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
    game.AwaitNode("Games/Content/Nothing");
    game.Wait(1);

    GameSummaryDto match;
    match.Status = GameStatus::Won;
    for (int userId : {OwnUserId(), 12}) match.Players.emplace_back(Make<PlayerStateBase>())->UserId = userId;
    for (auto _ : state) {
        state.PauseTiming();
        std::vector<Ref<MatchHistoryItemModel>> matches;
        for (int i = 0; i < state.range(0); ++i) {
            match.GameId = Concat(i);
            match.GameMode = i % 10 == 9 ? Lexaro::GameMode::DUEL : Lexaro::GameMode::CLASSIC;
            match.LastTurnDate = DateTime(2026, 1, 1).AddHours(i);
            matches.push_back(Make<MatchHistoryItemModel>(match, OwnUserId()));
        }
        state.ResumeTiming();
        MatchHistoryEvent::Raise(std::move(matches), /*failed=*/false);
        game.Frame();
        for (auto* tab : {"DuelsTab", "MatchesTab"}) {
            game.Tap(tab);
            game.Frame();
        }
    }
}
BENCHMARK(PastMatches)->Arg(1000)->Arg(3000)->Unit(benchmark::kMillisecond)->UseRealTime();
