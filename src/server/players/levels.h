// Players get stars for the points that they score, and reach levels with them (content/server/levels.json).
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
// The highest level for which the player has enough stars. The profile's own Level is the last one that the
// player has claimed.
int ReachedLevel(const ProfileDTO& profile);
// Lets players earn stars in the game, and other rewards if they play with a friend. Must be called before
// the game starts.
void AddStarRewards(GameDetailDto& game, bool isWithFriend = false);
// Gives the players what the rules have noted as rewards for their turns. Each turn is paid only once.
void PayTurnRewards(Database& database, GameDetailDto& game, bool onlyThoseWhoLeft = false);

}
