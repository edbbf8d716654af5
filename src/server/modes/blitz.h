// Blitz games: each player has a limited time for all turns together.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// Each player has `seconds` for all turns together. The clock starts `secondsUntilStart` from now, and turns
// before that take no time.
Ref<GameDetailDto> NewBlitzGame(Call& call, const LexaroGameCreateRequest& request,
    const std::vector<int>& players, double seconds, double secondsUntilStart);
// Called when the player on turn has run out of time.
void EndTurnOnTime(HxGameProgressManager& manager);

}
