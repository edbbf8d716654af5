// Creates new games.
//
//   SetUpRules("content/rules");  // once
//   auto board = ReadBoard("content/rules/boards/classic.txt", GameLocale::English_US);
//   auto game = NewClassicGame("g1", {11, 22}, board, GameLocale::English_US);
//   HxGameProgressManager manager(game);
//   manager.Init(DictionaryManager::ForLocale(GameLocale::English_US));
//   manager.ProcessAction(MakeStartAction(*game));  // deals the racks
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"

namespace Lexaro {

struct BoostsDataParcel;

// Reads the design of a board, and adds the bag of letters for a language.
Ref<BoardLayout> ReadBoard(
    const std::filesystem::path& design, GameLocale locale, GameMode mode = GameMode::CLASSIC);

// Creates what every game has: players and a header. The caller adds modules and their parcels.
Ref<GameDetailDto> NewGame(const Text& id, const std::vector<int>& playerIds, GameType type, GameMode mode,
    GameLocale locale, int seed = 0);

// Creates a game that the first player begins. `layout` has the full bag; games may share it unless a mode
// changes their boards. If `seed` is 0, the seed is made from the id.
// For more than the classic rules, add modules to Config and their parcels to Data before the game starts.
Ref<GameDetailDto> NewClassicGame(const Text& id, const std::vector<int>& playerIds, Ref<BoardLayout> layout,
    GameLocale locale, int seed = 0);

// Add boosts and hints to a game that has not begun. Every player has `freeUses` free uses of each boost.
// `usesPerTurn` selects the boosts and limits how often a player can pay for each of them in a turn.
void AddBoosts(GameDetailDto& game, int freeUses);
void AddBoosts(GameDetailDto& game, int freeUses, OrderedMap<BoostType, int> usesPerTurn);
void LimitQuickWords(BoostsDataParcel& boosts);  // to scores that are neither very low nor the best
void AddPowerMeter(GameDetailDto& game);  // the meter that rates the player's word

Ref<StartGameAction> MakeStartAction(const GameDetailDto& game);

}
