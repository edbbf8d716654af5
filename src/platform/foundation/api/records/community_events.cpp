#include "platform/foundation/api/records/community_events.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType ClaimRewardResponse::record = RecordType::Of<ClaimRewardResponse>("ClaimRewardResponse", nullptr, {
    {1, "RewardId", &ClaimRewardResponse::RewardId},
    {2, "RewardsReceived", &ClaimRewardResponse::RewardsReceived},
    {3, "Inventory", &ClaimRewardResponse::Inventory},
});

}
