// The answer to a player who claims a reward.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct GrantedRewardDto;
struct InventoryTransactionResponse;

struct ClaimRewardResponse : Record {
    Text RewardId;
    std::vector<Ref<GrantedRewardDto>> RewardsReceived;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
