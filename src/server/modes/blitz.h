// Blitz games: each player has a limited time for all turns together.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

Ref<GameDetailDto> NewBlitzGame(
    Call& call, const LexaroGameCreateRequest& request, const std::vector<int>& players, double seconds);
// Called when the player on turn has run out of time.
void EndTurnOnTime(HxGameProgressManager& manager);

}
