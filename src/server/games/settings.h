// Settings of matches that only the server heeds.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

// From and to, for the computer players of ordinary matches and of those with clocks; without it they answer at once.
inline const Setting<std::vector<double>> OpponentsSecondsAWord{"opponents-seconds-a-word"};

// So long after his last turn a player whom nobody awaits is challenged when he comes back; without it he never is.
inline const Setting<double> HoursBeforeAChallenge{"hours-before-a-challenge"};

}
