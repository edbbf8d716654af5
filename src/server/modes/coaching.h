// Games against the coach: what he knows before each turn, and how the player has done in them.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// A player has one at a time, at a level that there is, against the teacher.
Ref<Error> WhyCoachingRefused(Call& call, const LexaroGameCreateRequest& request, int opponent);

void OfferCoach(Database& database, GameDetailDto& game);  // to a game that has not begun
void PrepareCoach(GameDetailDto& game);                    // whenever any game has changed

}
