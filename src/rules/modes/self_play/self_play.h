// Whole games of every mode, played by the computer. One copy of a game runs as on a client. A second one is treated as by
// a server: it is read anew for each action, and has to refuse spoiled ones in between. The two must stay equal, and
// after each action what must always hold is checked.
#pragma once
#include "rules/play/game_progress_manager.h"
#include "rules/words/bots/minds.h"

namespace Lexaro::SelfPlay {

using Opponent = std::shared_ptr<Mind>;

struct Report {
    Ref<GameDetailDto> game;
    std::vector<Ref<ActionBase>> posted;  // as they were sent, the start first
    std::string broken;  // what did not hold; empty when all is well
    std::map<std::string, int> met;  // kinds of actions, ends and feedback: how often
    std::map<std::string, double> slowest;  // milliseconds of processor time, by what took them
};

std::vector<std::string_view> Modes();

// The seats take the opponents in turn. Needs the services of the rules: clock, modules, word lists.
Report Play(std::string_view mode, GameLocale locale, int seed, std::span<const Opponent> opponents);

}
