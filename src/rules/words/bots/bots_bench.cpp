/*
 * Measures how long computer players take for complete games against themselves. PlayGames deals
 * the tiles, asks `play` for a turn, lays the tiles on the board and swaps the racks, until the
 * game is over. The two benchmarks differ only in how they get a turn from the situation.
 */
#include <benchmark/benchmark.h>

#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/modes/set_up_rules.h"
#include "rules/words/bots/ai_behavior.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/testing.h"

namespace Lexaro {

// Plays whole games between two computer players of the same kind. `play` chooses their turns.
template <class Play>
static void PlayGames(benchmark::State& state, const Play& play) {
    SetUpRules("content/rules");
    AiSituation situation;
    situation.layout = Make<BoardLayout>(TestLayout());
    const auto fullBag = NewEnglishBag();
    situation.layout->TileBagState = fullBag;

    // The fixed seed repeats the same draws in each run. It is set once, outside the loop, so
    // successive games still differ.
    PseudoRandom random(1);
    int turns = 0;
    for (auto _ : state) {
        situation.board = Make<BoardState>(*situation.layout);
        situation.bag = DeepCopy(fullBag);
        situation.rack = situation.opponentRack = {};
        // A game ends after four turns in a row without a move, or when the player to move has no
        // tiles after drawing.
        for (int passes = 0; passes < 4; ++turns) {
            auto& rack = situation.rack;
            while (rack.size() < 7) {
                auto letter = situation.bag->TryPullLetter(random);
                if (!letter) break;
                rack.push_back(Tile::CreateFromLocaleLetter(*letter));
            }
            if (rack.empty()) break;
            BotTurn turn = play(situation);
            passes = turn.move ? 0 : passes + 1;
            situation.board->AddTiles(turn.tileSubmissions);
            for (auto& tile : turn.tileSubmissions) {
                // A blank on the board carries the letter it stands for, so its flags differ from
                // those on the rack. It is therefore matched only by being a blank.
                auto isSame = [&](auto& rackTile) {
                    return rackTile->IsBlank ? tile->IsBlank : rackTile->Flags() == tile->Flags();
                };
                rack.erase(std::ranges::find_if(rack, isSame));
            }
            // The player to move is the one whose tiles are in `rack`, so this swap passes the
            // turn.
            std::swap(rack, situation.opponentRack);
        }
    }
    state.counters["turns"] = double(turns) / double(state.iterations());
}

static void MasterGame(benchmark::State& state) {
    AdjustableBot bot(Difficulty::MASTER);
    PlayGames(state, [&](const AiSituation& situation) {
        bot.Initialize(situation.rack, situation.layout, situation.board);
        return bot.Run(GameLocale::English_US);
    });
}
BENCHMARK(MasterGame)->Unit(benchmark::kMillisecond);

static void GrandmasterGame(benchmark::State& state) {
    // Takes a copy of the situation, since it has to set the difficulty.
    PlayGames(state, [&](AiSituation situation) {
        situation.botDifficultyKey = BotDifficultyKey::GRANDMASTER;
        return PlayAiTurn(situation);
    });
}
BENCHMARK(GrandmasterGame)->Unit(benchmark::kMillisecond);

}
