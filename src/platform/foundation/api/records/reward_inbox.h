// Entries of the inbox with rewards that the player can claim.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// A declaration is enough for the Ref in Rewards. Code that reads the line items has to include
// inventory.h.
struct LineItemAdjustmentDto;

struct RewardInboxItemTypeV2 : Record {
    Text InternalValue;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardInboxEntryDto : Record {
    Text RewardId;
    Text Title;
    Text Metadata;
    Ref<RewardInboxItemTypeV2> ItemType;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    DateTime Created;
    // Can be absent, so test it before comparing it with a date.
    std::optional<DateTime> Expiration;
    // A plain text, not a reference to the ReferenceType record of inventory.h.
    Text ReferenceType;
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
