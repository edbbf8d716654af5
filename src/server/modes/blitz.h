// Blitz games: each player has so long for all of his turns.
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
void RunOutOfTime(HxGameProgressManager& manager);  // the player on turn has

}
