// Plays whole games of every mode with computer players, to find mistakes in the rules. There are two copies
// of each game. One is played as on a client. The other is treated as on a server: it is copied after each
// action, as if it were stored and read again, and it must refuse spoiled actions. After each action the two
// copies must be equal, and what always holds is checked, such as the number of tiles.
#pragma once
#include "rules/play/game_progress_manager.h"
#include "rules/words/bots/minds.h"

namespace Lexaro::SelfPlay {

using Opponent = std::shared_ptr<Mind>;

struct Report {
    Ref<GameDetailDto> game;
    std::vector<Ref<ActionBase>> postedActions;  // in order, as they were before the rules applied them
    std::string error;                   // the error that ended the game; empty if there was none
    std::map<std::string, int> occurrences;  // how often each kind of action, end and feedback occurred
    // The longest time that each kind of work has taken, in milliseconds of processor time.
    std::map<std::string, double> maxMilliseconds;
};

std::vector<std::string_view> Modes();

// Plays one game. The opponents take the seats in order; if there are more seats, the first opponents take
// the next ones, too. The clock, the game modules and the word lists must be registered as services.
Report Play(std::string_view mode, GameLocale locale, int seed, std::span<const Opponent> opponents);

}
