// Measures how fast a whole game is written, read and copied. For comparison, TheirWrite and TheirRead do the
// same with the usual library for protocol buffers. Its schema, game.proto, has the same fields.
#include <benchmark/benchmark.h>

#include "game.pb.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "wire/serializers.h"

// Counted by the operator below, which replaces the global one and so also sees what the libraries
// allocate through it. The counter isn't atomic: the numbers hold while a single thread allocates.
static int64_t allocations = 0;
void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
// The compiler may call this form when it knows the size, so it too must match the malloc above.
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace Lexaro {

namespace {

// Makes one turn. `number` also serves as the minute of its date, so it must stay below 60.
Ref<PlayTilesAction> MakeTurn(int number) {
    auto turn = Make<PlayTilesAction>();
    // The turns alternate between the two players that MakeGame adds.
    turn->UserId = 1'000'000 + number % 2;
    turn->TurnDate = DateTime(2024, 5, 1, 12, number, 7, 123);
    turn->Id = Guid::New().Digits();
    turn->OrdId = number;
    turn->TurnNumber = number;
    for (int i = 0; i < 4; ++i) {
        auto tile = Make<TransferTile>();
        // Stays within 1 to 26, whatever the number of the turn.
        tile->Flags = uint8_t(1 + (number + i) % 26);
        tile->BoardIndex = uint16_t(number * 5 + i);
        turn->Tiles.push_back(tile);
    }
    for (const char* letters : {"QUARTZ", "ZOO"}) {
        auto word = Make<PlayedWord>();
        word->Word = letters;
        // Messages can't share records, so the four tiles are written three times for each turn:
        // once for the turn and once for each word.
        word->Tiles = turn->Tiles;
        word->SquareFlags = {0, 10, 0, 12};
        word->Score = 20 + number;
        turn->WordsPlayed.push_back(word);
    }
    return turn;
}

// A game with 60 parcels, one of which has 40 turns.
Ref<GameDetailDto> MakeGame() {
    auto game = Make<GameDetailDto>();
    game->GameId = Guid::New().Digits();
    game->LastTurnDate = DateTime(2024, 5, 1, 12, 40, 0);
    for (int id : {1'000'000, 1'000'001}) {
        auto player = Make<PlayerStateBase>();
        player->UserId = id;
        player->Score = 312;
        player->Scores = {12, 30, 8, 44, 21, 17, 9, 62};
        game->Players.push_back(player);
    }
    auto classic = Make<ClassicLexaroDataParcel>();
    for (int i = 0; i < 40; ++i) classic->Actions.push_back(MakeTurn(i));
    game->Data.push_back(classic);
    for (int i = 1; i < 60; ++i) {
        // Parcel 0 is the classic one. The other 59 alternate between 30 time limits and 29
        // timers, so the reader keeps meeting different subtypes.
        if (i % 2) {
            auto limit = Make<TimeLimitDataParcel>();
            limit->Expiration = DateTime(2024, 5, 2, i % 24, 0);
            game->Data.push_back(limit);
        } else {
            auto timer = Make<BlitzTimerDataParcel>();
            timer->TimeLimitSeconds = 300;
            timer->UserTimeLeft = {{1'000'000, 12.5}, {1'000'001, 80.25}};
            game->Data.push_back(timer);
        }
    }
    return game;
}

Serializers serializers;

const Bytes& Message() {
    // Made on the first call and then kept, so that the benchmarks which read all get the same
    // bytes.
    static const Bytes message = serializers.Serialize(*MakeGame());
    return message;
}

// Runs `work` in the timed loop, and reports the average number of allocations per round and the
// bytes per second. The speed is based on the size of Message(), also for writing and copying, so
// that the results can be compared.
void Measure(benchmark::State& state, auto&& work) {
    // Taken after the caller's preparations, which therefore don't count.
    int64_t before = allocations;
    for (auto _ : state) work();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    state.SetBytesProcessed(state.iterations() * int64_t(Message().size()));
}

void Write(benchmark::State& state) {
    auto game = MakeGame();
    // Without DoNotOptimize, the compiler might drop work whose result isn't used.
    Measure(state, [&] { benchmark::DoNotOptimize(serializers.Serialize(*game)); });
}
void Read(benchmark::State& state) {
    Measure(
        state, [] { benchmark::DoNotOptimize(serializers.Deserialize(Message(), GameDetailDto::record)); });
}
void Copy(benchmark::State& state) {
    auto game = MakeGame();
    Measure(state, [&] { benchmark::DoNotOptimize(DeepCopy(game)); });
}

// The same game, read by the other library.
bench::GameDetailDto ReadTheirGame() {
    bench::GameDetailDto game;
    // Parsing alone would accept fields that the schema doesn't know. The size that the other
    // library would write must also match, so that both sides handle equally many bytes.
    if (!game.ParseFromArray(Message().data(), int(Message().size())) ||
        game.ByteSizeLong() != Message().size()) {
        throw InvalidOperation("game.proto does not say the same as the records");
    }
    return game;
}
void TheirWrite(benchmark::State& state) {
    auto game = ReadTheirGame();
    Measure(state, [&] { benchmark::DoNotOptimize(game.SerializeAsString()); });
}
void TheirRead(benchmark::State& state) {
    ReadTheirGame();  // throws if the schema is out of date
    Measure(state, [] {
        // A new object in each round, since Read also makes a new game each time. One that is used
        // again would keep its memory and save allocations.
        bench::GameDetailDto game;
        game.ParseFromArray(Message().data(), int(Message().size()));
        benchmark::DoNotOptimize(game);
    });
}

BENCHMARK(Write);
BENCHMARK(TheirWrite);
BENCHMARK(Read);
BENCHMARK(TheirRead);
BENCHMARK(Copy);

}

}
