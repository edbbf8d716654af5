// Blitz games: each player has so long for all of his turns.
#pragma once

namespace Lexaro {
class HxGameProgressManager;
}

namespace Lexaro::Server {

void RunOutOfTime(HxGameProgressManager& manager);  // the player on turn has

}
