// Rooms that come round, in which players try one game as often as they pay for, and are ranked: content/server/arenas.json.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
}

namespace Lexaro::Server {

void EndAbandonedRound(HxGameProgressManager& manager);  // when nothing that the player did can come any more
void SettleArenas(Call& call);  // the prizes of the caller's rooms that are over go to his inbox

}
