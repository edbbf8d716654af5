// Settings of matches that only the server uses.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

// How many seconds computer players take for a word, from and to, in modes with ModeRules::OpponentsThink.
// Without this setting they answer at once.
inline const Setting<std::vector<double>> OpponentsSecondsAWord{"opponents-seconds-a-word"};

// How long after the last turn a player who comes back is challenged by a computer player, if no match is
// running. Without this setting it never happens.
inline const Setting<double> HoursBeforeAChallenge{"hours-before-a-challenge"};

}
