// Measures how long a player waits for the server: from the request to the answer, on the same machine.
#include <benchmark/benchmark.h>

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

static void Settings(benchmark::State& state) {
    TestServer server;
    Client client(server);
    for (auto _ : state) benchmark::DoNotOptimize(client.Build(HttpMethod::Get, "config").Send());
}
BENCHMARK(Settings)->Unit(benchmark::kMillisecond)->UseRealTime();

// The player asks for the running games, and nothing has changed.
static void Question(benchmark::State& state) {
    TestServer server;
    const Player player(server);
    for (auto _ : state) player.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
}
BENCHMARK(Question)->Unit(benchmark::kMillisecond)->UseRealTime();

// The player plays the best word. The server checks it, and a computer player answers with its own best word.
static void Turn(benchmark::State& state) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    // Computer players answer at once, within the player's request.
    server.Set("setting=opponents-seconds-a-word:[]");
    const Player player(server);
    LexaroGameCreateRequest request;
    request.SetOpponentUserId(15);
    Ref<GameDetailDto> game;
    for (auto _ : state) {
        if (!game || game->IsGameOver()) game = player.Post<GameDetailDto>("hxgame", request);
        const auto turn = BestTurn(player, *game);

        auto start = std::chrono::steady_clock::now();
        auto reply = turn.Send();
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        game = Client::Read<GameDetailDto>(reply)->Data;
    }
}
BENCHMARK(Turn)->Unit(benchmark::kMillisecond)->UseManualTime();
