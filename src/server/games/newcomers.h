// Who plays with a new player first: the client asks for his first match; while that one waits, somebody challenges him, and
// later wants a return match. On other days, too, somebody has thought of him.
#pragma once
#include "server/core/call.h"

namespace Kindrel {
enum class StartContext : int32_t;
}
namespace Lexaro {
struct GameDetailDto;
}

namespace Lexaro::Server {

bool IsForNewcomer(StartContext context);
void FollowNewcomer(Call& call, const GameDetailDto& game);  // after something has happened in it
void ChallengeWhoComesBack(Call& call);  // another day, when no match awaits him

}
