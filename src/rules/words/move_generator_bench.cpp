/*
 * Measures how fast moves are found, how fast the word graph is built and how fast a word is
 * looked up. The move benchmarks replay positions from simulated games, chosen by the number of
 * blanks on the rack, which arrives as the benchmark's argument. The word graph and the board are
 * built at first use and then shared, before the timed loops start, so these don't pay for them.
 */
#include <benchmark/benchmark.h>

#include "rules/words/testing.h"
#include "rules/words/generator_testing.h"

namespace Lexaro {

namespace {

const Dawg& English() {
    static const Dawg dawg(ReadDawgFile({GameLocale::English_US}), GameLocale::English_US);
    return dawg;
}

const BoardLayout& Layout() {
    static const BoardLayout layout = TestLayout();
    return layout;
}

// Positions in which the rack has this number of blanks.
std::vector<GamePosition> Positions(int blanks) {
    // The fixed seed gives the same positions in each run. The 4,000 are counted before the filter
    // takes some away. At least one must remain, as the loops take an index modulo their number.
    auto positions = PlayPositions(English(), Layout(), /*count=*/4000, /*seed=*/5);
    std::erase_if(
        positions, [&](auto& position) { return std::ranges::count(position.rack, Dawg::Blank) != blanks; });
    return positions;
}

// Stores no moves, so the search is timed without the cost of a growing list.
struct Counter : IDawgScannerMoveFilter {
    void Add(const FoundMove&) override { ++count; }
    size_t count = 0;
};

// If `collectsMoves` is false, the moves are only counted.
void Generate(benchmark::State& state, bool collectsMoves) {
    auto positions = Positions(int(state.range(0)));
    size_t i = 0, moves = 0;
    for (auto _ : state) {
        auto& position = positions[i++ % positions.size()];
        if (collectsMoves) {
            AllValidMovesFilter found(Layout());
            GenerateMoves(English(), Layout(), position.tiles, position.rack, found);
            moves += found.Moves.size();
        } else {
            Counter found;
            GenerateMoves(English(), Layout(), position.tiles, position.rack, found);
            moves += found.count;
        }
    }
    state.SetItemsProcessed(state.iterations());
    state.counters["moves"] = double(moves) / double(state.iterations());
}
BENCHMARK_CAPTURE(Generate, search, false)->ArgName("blanks")->DenseRange(0, 2);
BENCHMARK_CAPTURE(Generate, list, true)->ArgName("blanks")->DenseRange(0, 2);

void Plain(benchmark::State& state) {
    auto positions = Positions(int(state.range(0)));
    size_t i = 0;
    for (auto _ : state) {
        auto& position = positions[i++ % positions.size()];
        benchmark::DoNotOptimize(PlainGenerator(English(), Layout(), position.tiles, position.rack).Run());
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Plain)->ArgName("blanks")->DenseRange(0, 1);

void LoadWordGraph(benchmark::State& state) {
    Bytes file = ReadDawgFile({GameLocale::English_US});
    // The file is read before the loop, so the time covers the construction and not the disk.
    for (auto _ : state) benchmark::DoNotOptimize(Dawg(file, GameLocale::English_US));
}
BENCHMARK(LoadWordGraph)->Unit(benchmark::kMillisecond);

void HasWord(benchmark::State& state) {
    std::vector<std::string> words;
    English().GetAllWords([&, i = 0](auto& word) mutable {
        if (i % 50 == 0) words.push_back(word);
        ++i;
        return true;
    });
    // Mixes the sample, so that successive lookups don't follow the order of the list.
    std::ranges::shuffle(words, std::mt19937(1));
    size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(English().HasWord(words[i++ % words.size()]));
}
BENCHMARK(HasWord);

}

}
