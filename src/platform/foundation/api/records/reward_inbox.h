#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct InventoryAdjustmentDto;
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
    std::optional<DateTime> Expiration;
    Text ReferenceType;
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AddRewardInboxRequest : Record {
    Ref<RewardInboxEntryDto> Entry;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedeemScratcherResponse : Record {
    Ref<InventoryAdjustmentDto> Adjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardInboxResponse : Record {
    std::vector<Ref<RewardInboxEntryDto>> UnclaimedRewards;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScratcherManifestResponse : Record {
    OrderedMap<Text, Ref<InventoryAdjustmentDto>> ScratcherInventoryAdjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
