// Rewards in the player's inbox, and the requests that claim them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/reward_inbox.h"

namespace Kindrel {

struct GrantedLineItemAdjustmentDto;
struct GrantedRewardDto;
struct InventoryTransactionResponse;
struct LedgerEntryTypeDto;
struct ReferenceType;
// This declaration alone wouldn't allow LexaroRewardInboxEntryModel to derive from the type: a
// base class has to be complete, so the include of the foundation's inbox records must stay.
struct RewardInboxEntryDto;

}

namespace Lexaro {

struct Prize;

struct ClaimMultipleRewardsRequest : Record {
    std::vector<Text> InboxIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Three separate lists. Nothing here ties them together by index or length, so don't read them in
// parallel.
struct ClaimMultipleRewardsResponse : Record {
    std::vector<Text> RewardIds;
    std::vector<Ref<GrantedRewardDto>> RewardsReceived;
    std::vector<Ref<InventoryTransactionResponse>> Inventories;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroRewardInboxEntryModel : RewardInboxEntryDto {
    Ref<::Kindrel::ReferenceType> OldReferenceType;
    Text OldReferenceId;
    Ref<LedgerEntryTypeDto> LexaroLedgerEntryType;
    Text StyleId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroRewardInboxSubscriberTicketRedeemResponse : Record {
    std::vector<Ref<GrantedLineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds a single prize, which is an empty Ref until it is set, whereas the redeem response above
// has a list that can simply be empty.
struct LexaroRewardInboxSubscriberTicketsResponse : Record {
    Ref<Prize> Reward;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroUnclaimedRewardsResponse : Record {
    std::vector<Ref<LexaroRewardInboxEntryModel>> UnclaimedRewards;
    // Text, not a number, so compare it only for equality: as text, "10" sorts before "9".
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
