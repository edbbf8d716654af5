// Whole games between computer opponents. At every turn, what must always hold is checked.
#pragma once
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

struct PlayedGame {
    Ref<GameDetailDto> game;
    std::vector<Ref<ActionBase>> posted;  // the start and each turn, in order
    std::string broken;                   // what did not hold; empty when all is well
};

// One bot a player. Needs the services of the rules: clock, modules, word lists.
PlayedGame PlayOut(const Ref<GameDetailDto>& game, std::span<const std::unique_ptr<BaseBot>> bots);

// The same actions, applied to a game that has not begun.
void Replay(const Ref<GameDetailDto>& game, std::span<const Ref<ActionBase>> posted);

}
