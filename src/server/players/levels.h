// Stars for what players score, and levels for their stars: content/server/levels.json.
#pragma once
#include "server/core/database.h"

namespace Kindrel {
struct AchievementManifestResponseV2;
}

namespace Lexaro {
struct GameDetailDto;
struct ProfileDTO;
}

namespace Lexaro::Server {

Ref<AchievementManifestResponseV2> AllLevels();
// what his stars open; the profile's own level is the last one he has claimed
int ReachedLevel(const ProfileDTO& profile);
void OfferStars(GameDetailDto& game, bool isWithFriend = false);  // before it starts
// what the rules have filed for its turns, each once
void PayTurnRewards(Database& database, GameDetailDto& game);

}
