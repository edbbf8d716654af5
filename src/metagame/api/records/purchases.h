// Records with which the client and the server handle a purchase.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/purchases.h"
#include "platform/foundation/api/records/store.h"

namespace Kindrel {

// These have to be declared in their own namespace. Declared in Harbix, they would be new,
// unrelated types.
struct LedgerEntryTypeDto;
struct PurchaseResponse;
struct ReferenceType;

}

namespace Harbix {

struct HarbixPurchaseRequest : PurchaseRequest {
    Text ClientTransactionId;
    Ref<LedgerEntryTypeDto> LedgerEntryType;
    // The full name is needed because the member is called like its type; inside the struct, the
    // short name would change its meaning.
    Ref<::Kindrel::ReferenceType> ReferenceType;
    Text ReferenceId;
    OrderedMap<Text, Text> TransactionData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Keeps the id from the client and the id from the store side by side, and three separate states,
// so a change in one of them doesn't imply a change in the others.
struct PurchaseStateDto : Record {
    int UserId = 0;
    Text ClientTransactionId;
    Text StorePurchaseTransactionId;
    ::Harbix::PurchaseState PurchaseState{};
    ::Harbix::RedemptionState RedemptionState{};
    ::Harbix::TransactionState TransactionState{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HarbixPurchaseResponse : Record {
    Ref<::Kindrel::PurchaseResponse> PurchaseResponse;
    // Starts as a new, blank state, while PurchaseResponse above starts as an empty Ref.
    // PurchaseStateDto has to be defined before this line, because it is created here.
    Ref<PurchaseStateDto> PurchaseState = Make<PurchaseStateDto>();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseInitRequest : Record {
    Text ClientTransactionId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseStateUpdateRequest : Record {
    Text ClientTransactionId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
