// Actions that the server has taken for a player as part of its dynamic content.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/dynamic_actions.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

}

namespace Harbix {

// The base record of all actions. Each derived record sets `Type`.
struct DynamicActionBaseDto : Record {
    // Starts as the enumerator with value zero, and stays so in a plain base object. It can still
    // be changed later, so nothing forces it to match the real class of the record.
    DynamicActionType Type{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeAssignDynamicActionDto : DynamicActionBaseDto {
    // Runs after the base has set Type to zero, so a new object already has the right kind before
    // its fields are filled in. A new action needs such a constructor, or it would pass for the
    // zero kind.
    ChallengeAssignDynamicActionDto() { Type = DynamicActionType::CHALLENGE_ASSIGN; }

    std::vector<int> ChallengeIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CreditInventoryDynamicActionDto : DynamicActionBaseDto {
    CreditInventoryDynamicActionDto() { Type = DynamicActionType::CREDIT_INVENTORY; }

    // Uses the same line items as RewardInboxDynamicActionDto::Rewards; Type and the record type
    // tell whether they are credits or inbox rewards.
    std::vector<Ref<LineItemAdjustmentDto>> Credits;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries no data of its own: Type alone says what was done.
struct RejectAdsMopubGdprDynamicActionDto : DynamicActionBaseDto {
    RejectAdsMopubGdprDynamicActionDto() { Type = DynamicActionType::REJECT_ADS_MOPUB_GDPR; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardInboxDynamicActionDto : DynamicActionBaseDto {
    RewardInboxDynamicActionDto() { Type = DynamicActionType::REWARD_INBOX; }

    std::vector<Ref<LineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both parts are plain text at this level. Nothing in the record links them to the typed actions
// above, so code that wants such an action must turn the text into one itself.
struct SerializedDynamicActionResult : Record {
    Text ActionData;
    Text ResultData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SerializedDynamicActionsDto : Record {
    std::vector<Ref<SerializedDynamicActionResult>> Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
