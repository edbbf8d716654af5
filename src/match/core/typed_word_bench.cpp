/*
 * Types seven words key by key on the fullest board that PlayPositions returns, and times each
 * TypeLetter call separately. The run fails if the slowest call takes more than 16 ms, because an
 * average over all keys could hide a single slow one.
 */
#include "match/core/typed_word.h"

#include <benchmark/benchmark.h>

#include "rules/modes/testing.h"
#include "rules/words/testing.h"

using namespace Lexaro;

// Measures how long it takes to read one key. About a hundred tiles are on the board, and two blanks are on
// the rack.
static void AKeyIsRead(benchmark::State& state) {
    RegisterRules();
    const auto words = DictionaryManager::ForLocale(GameLocale::English_US);
    const auto layout = ClassicBoard();
    const auto positions = PlayPositions(*words->Dawg(), *layout, 400, 5);
    const auto& full = *std::ranges::max_element(positions, {}, [](auto& position) {
        return std::ranges::count_if(position.tiles, [](uint8_t tile) { return tile > 0; });
    });
    BoardState board(*layout);
    std::vector<Ref<Tile>> tiles;
    for (size_t square = 0; square < full.tiles.size(); ++square) {
        if (full.tiles[square]) tiles.push_back(Make<Tile>(full.tiles[square], int(square)));
    }
    words->SetupTiles(tiles);
    board.AddTiles(tiles);
    const TypingBoard around{*layout, board, *words, {}, {}, {"e", "a", "r", "s", "t", " ", " "}};

    double slowest = 0;
    int64_t keys = 0;
    for (auto _ : state) {
        // One pass types 46 keys, so the time per iteration covers 46 calls. "unrestrained" has 12
        // letters, more than the 7 tiles on the rack can spell alone.
        for (std::u32string_view word :
            {U"reasting", U"tears", U"stare", U"rqeaxst", U"esrtaeb", U"unrestrained", U"as"}) {
            // Each word starts without earlier keys. Square 112 is the middle of 15 by 15 squares:
            // 7 * 15 + 7.
            TypedWord typed{.nearSquare = 112};
            for (char32_t key : word) {
                const auto since = std::clock();  // doesn't count the time of other processes
                benchmark::DoNotOptimize(TypeLetter(typed, key, around));
                slowest = std::max(slowest, 1000. * double(std::clock() - since) / CLOCKS_PER_SEC);
                ++keys;
            }
        }
    }
    state.SetItemsProcessed(keys);
    state.counters["tiles"] = double(tiles.size());
    state.counters["slowest_ms"] = slowest;
    if (slowest > 16) state.SkipWithError("The slowest key takes longer than a frame");
}
BENCHMARK(AKeyIsRead)->Unit(benchmark::kMillisecond);
