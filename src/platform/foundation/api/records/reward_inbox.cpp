/*
 * Registers the reward inbox records. It needs inventory.h because the header only declares
 * LineItemAdjustmentDto.
 */
#include "platform/foundation/api/records/reward_inbox.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(RewardInboxItemTypeV2, InternalValue = 1);
RECORD(RewardInboxEntryDto, RewardId = 1, Title = 2, Metadata = 3, ItemType = 4, Rewards = 5, Created = 6, Expiration = 7,
    ReferenceType = 8, ReferenceId = 9);

}
