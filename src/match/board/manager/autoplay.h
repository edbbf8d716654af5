#pragma once
#include "base/signal.h"

namespace Lexaro {

// For developers: the board plays the player's turns by itself, "auto-play-master", "-min" or "-random", until "auto-play-cancel".
void AddAutoPlay(Base::Connections& commands);

}
