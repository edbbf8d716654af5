// Rooms that come round, in which players try one game as often as they pay for, and are ranked: content/server/arenas.json.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// Paid for and begun. Throws CommonException with the reason when he can't enter.
Ref<GameDetailDto> EnterArena(Call& call, const LexaroGameCreateRequest& request, const Text& gameId);

void CountArenaGame(Call& call, GameDetailDto& game);  // after something has happened in it: its score, and its stars' prizes
void SettleArenas(Call& call);                         // the prizes of the caller's rooms that are over go to his inbox

}
