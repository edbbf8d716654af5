/*
 * Ties the fields of ClaimRewardResponse to the numbers 1 to 3.
 */
#include "platform/foundation/api/records/community_events.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(ClaimRewardResponse, RewardId = 1, RewardsReceived = 2, Inventory = 3);

}
