// Matches that computer players offer by themselves. The client of a new player asks for the first match.
// After a few turns, another computer player challenges the new player, and later wants a rematch. Players
// who come back on another day are challenged, too, if they have no running match.
#pragma once
#include "server/core/call.h"

namespace Kindrel {
enum class StartContext : int32_t;
}
namespace Lexaro {
struct GameDetailDto;
}

namespace Lexaro::Server {

// Whether this is one of a new player's first two matches: the one that the client asks for, or the challenge
// that follows it.
bool IsForNewcomer(StartContext context);
void ChallengeNewcomerIfDue(Call& call, const GameDetailDto& game);  // called after every change of a game
void ChallengeReturningPlayer(Call& call);  // called when the player opens the client

}
