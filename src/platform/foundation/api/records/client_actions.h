// Actions that the client carries out offline and reports to the server later.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Declarations are enough here, because the fields below hold these types through Ref. Code that
// uses their members must include the header that defines them.
struct InventoryAdjustmentDto;
struct LineItemAdjustmentDto;

// Holds what all kinds of action share. Each kind overrides recordType(), so an action held as
// Ref<ClientAction> still reports its real type.
struct ClientAction : Record {
    // The initializer runs for each new action, so two actions with the same content still have
    // different ids.
    Text Id = Guid::New().Digits();
    int64_t Timestamp = 0;  // ticks
    float SecondsSinceSessionStart = 0;
    Text AutoConfigGitHash;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClientActionsRequest : Record {
    // Refs to the base type let one request mix kinds of action; storing ClientAction by value
    // would cut off the derived fields.
    std::vector<Ref<ClientAction>> ClientActions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FailedClientActionInfo : Record {
    Text Id;
    int ErrorCode = 0;
    Text Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClientActionsResponse : Record {
    std::vector<Text> Processed;
    std::vector<Text> Unprocessed;
    std::vector<Text> Failed;
    // Empty when no waiting time is given, as distinct from a wait of zero.
    std::optional<TimeSpan> RetryAfter;
    // Gives a code and a message with each id, where Failed has plain texts only.
    std::vector<Ref<FailedClientActionInfo>> FailedDetails;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TransactionClientAction : ClientAction {
    std::vector<Ref<LineItemAdjustmentDto>> Adjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InternalPurchaseAction : ClientAction {
    Text StoreListingName;
    Text IapSku;
    // Optional, so that an unset limit can be told from a limit of 0.
    std::optional<int> PurchaseLimitPerCustomer;
    std::optional<TimeSpan> PurchaseLimitReset;
    bool PurchaseLimitResetFixed = false;
    // A Ref can be null, so check Debits and Credits before reading their adjustments.
    Ref<InventoryAdjustmentDto> Debits;
    Ref<InventoryAdjustmentDto> Credits;
    OrderedMap<Text, Ref<InventoryAdjustmentDto>> ExtraCredits;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ActivateQuestsClientAction : ClientAction {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names the quest and the milestone separately, whereas the action that marks milestones has one
// flat list of keys.
struct ClaimQuestMilestoneClientAction : ClientAction {
    Text Key;
    Text MilestoneKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CompleteQuestClientAction : ClientAction {
    Text Key;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same field as MarkQuestsReadyToClaimClientAction, also numbered 101, so only the type
// number, 100012 against 100011, tells the two apart.
struct MarkQuestMilestonesReadyToClaimClientAction : ClientAction {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MarkQuestsReadyToClaimClientAction : ClientAction {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
