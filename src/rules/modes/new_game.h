// Games as they begin.
//
//   SetUpRules("content/rules");  // once
//   auto board = ReadBoard("content/rules/boards/classic.txt", GameLocale::English_US);
//   auto game = NewClassicGame("g1", {11, 22}, board, GameLocale::English_US);
//   HxGameProgressManager manager(game);
//   manager.Init(DictionaryManager::ForLocale(GameLocale::English_US));
//   manager.ProcessAction(StartOf(*game));  // deals the racks
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"

namespace Lexaro {

struct BoostsDataParcel;

// A board's design with the bag of a language.
Ref<BoardLayout> ReadBoard(
    const std::filesystem::path& design, GameLocale locale, GameMode mode = GameMode::CLASSIC);

// What every game has: players and a header. Modules and their parcels are still to come.
Ref<GameDetailDto> NewGame(const Text& id, const std::vector<int>& players, GameType type, GameMode mode,
    GameLocale locale, int seed = 0);

// The first player begins. `layout` has the full bag; games may share it unless a mode changes their boards. A seed of 0 stands for one made of the id.
// Whoever wants more than the classic rules adds modules to Config and their parcels to Data before the start.
Ref<GameDetailDto> NewClassicGame(const Text& id, const std::vector<int>& players, Ref<BoardLayout> layout,
    GameLocale locale, int seed = 0);

// Boosts and hints for a game that has not begun, each free so often for every player.
void OfferBoosts(GameDetailDto& game, int freeUses);
void OfferBoosts(GameDetailDto& game, int freeUses, OrderedMap<BoostType, int> usesPerTurn);  // only these
void LimitQuickWords(BoostsDataParcel& boosts);  // a word that is found is neither a poor one nor the best
void OfferPowerMeter(GameDetailDto& game);

Ref<StartGameAction> StartOf(const GameDetailDto& game);

}
