// What one player may see of another.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct BasePlayer;
struct ProfileDTO;
}

namespace Lexaro::Server {

Ref<BasePlayer> PublicPart(Call& call, const ProfileDTO& profile);
void NoteSeen(Call& call);  // the caller is here now

}
