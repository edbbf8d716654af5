#include <benchmark/benchmark.h>

#include "match/core/pending_moves.h"
#include "rules/modes/testing.h"
#include "wire/serializers.h"

using namespace Lexaro;

static Ref<GameDetailDto> PlayedGame(const Text& id) {
    TestGame test;
    test.Start();
    test.game->GameId = id;
    for (int turn = 0; turn < 30; ++turn) {
        auto play = test.Word("hello", 3, 7);
        play->Id = Guid::New().ToString();
        test.Data().Actions.push_back(play);
    }
    return test.game;
}

// Measures how long the main thread takes to save a move. Another thread writes it to the disk.
static void MoveIsSaved(benchmark::State& state) {
    RegisterRules();
    CommonServiceFactory::Register<ISerializer, Serializers>();
    auto game = PlayedGame("a");
    PendingMoves moves([](const auto&...) {});
    moves.Load(0);
    for (auto _ : state) {
        auto play = Make<PassTurnAction>();
        play->Id = Guid::New().ToString();
        moves.Add(game, {play});
        moves.Unload();
    }
}
BENCHMARK(MoveIsSaved)->Unit(benchmark::kMicrosecond);

// Measures the work of the main thread whenever the list of games changes. Another thread writes to the disk.
static void FiftyGamesAreSaved(benchmark::State& state) {
    RegisterRules();
    CommonServiceFactory::Register<ISerializer, Serializers>();
    std::vector<Ref<GameDetailDto>> games;
    for (int i = 0; i < 50; ++i) games.push_back(PlayedGame(Concat(i)));
    Service<DiskBasedCache> cache;
    for (auto _ : state) cache->Set(CacheKey("FiftyGames", 1), games);
    cache->Remove(CacheKey("FiftyGames", 1));
}
BENCHMARK(FiftyGamesAreSaved)->Unit(benchmark::kMicrosecond);
