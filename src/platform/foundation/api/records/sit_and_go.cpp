/*
 * Assigns the serialization numbers of the arena rewards; SitAndGoRankReward holds a list of
 * SitAndGoReward, and each of the two is numbered from 1.
 */
#include "platform/foundation/api/records/sit_and_go.h"

#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/inventory.h"
#include "wire/api/enums/tournament_seasons.h"

namespace Kindrel {

RECORD(SitAndGoReward, CommodityKey = 1, Quantity = 2, CategoryKey = 3, CommodityCategoryKey = 4, Metadata = 5);
RECORD(SitAndGoRankReward, Rewards = 1, RankThreshold = 2, RankMethod = 3, JackpotShare = 4);

}
