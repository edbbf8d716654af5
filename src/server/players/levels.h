// Stars for what players score, and levels for their stars: content/server/levels.json.
#pragma once
#include "server/core/database.h"

namespace Kindrel { struct AchievementManifestResponseV2; }

namespace Lexaro {
struct GameDetailDto;
}

namespace Lexaro::Server {

Ref<AchievementManifestResponseV2> AllLevels();
void OfferStars(GameDetailDto& game, bool isWithFriend = false);  // before it starts
void PayTurnRewards(Database& database, GameDetailDto& game);     // what the rules have filed for its turns, each once

}
