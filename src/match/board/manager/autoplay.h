// Console commands for developers. After "auto-play-master", "auto-play-min" or "auto-play-random", the
// board plays the player's turns by itself, until "auto-play-cancel". "get-bestmove" logs the best move.
#pragma once
#include "base/signal.h"

namespace Lexaro {

void AddAutoPlayCommands(Base::Connections& commands);

}
