#include <benchmark/benchmark.h>

#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/testing.h"
#include "rules/words/word_dictionary_factory.h"

namespace Lexaro {

// A whole game, from the first rack to the last tile.
static void MasterGame(benchmark::State& state) {
    constexpr GameLocale english = GameLocale::English_US;
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    auto layout = Make<BoardLayout>(TestLayout());
    layout->TileBagState = Make<TileBagState>();
    layout->TileBagState->Locale = "en-us";
    for (int letter : NewBag(english)) layout->TileBagState->ReturnLetter({english, letter < 0 ? " " : Dawg::IndexToLetter(letter, english)});

    AdjustableBot bot(Difficulty::MASTER);
    PseudoRandom random(1);
    int turns = 0;
    for (auto _ : state) {
        auto board = Make<BoardState>(*layout);
        auto bag = DeepCopy(layout->TileBagState);
        std::array<std::vector<Ref<Tile>>, 2> racks;
        for (int turn = 0, passes = 0; passes < 4; ++turn, ++turns) {
            auto& rack = racks[turn % 2];
            while (rack.size() < 7) {
                auto letter = bag->TryPullLetter(random);
                if (!letter) break;
                rack.push_back(Tile::CreateFromLocaleLetter(*letter));
            }
            if (rack.empty()) break;
            bot.Initialize(rack, layout, board);
            BotTurn played = bot.Run(english);
            passes = played.move ? 0 : passes + 1;
            board->AddTiles(played.tileSubmissions);
            for (auto& tile : played.tileSubmissions) {
                rack.erase(std::ranges::find_if(rack, [&](auto& own) { return own->IsBlank ? tile->IsBlank : own->Flags() == tile->Flags(); }));
            }
        }
    }
    state.counters["turns"] = double(turns) / double(state.iterations());
}
BENCHMARK(MasterGame)->Unit(benchmark::kMillisecond);

}
