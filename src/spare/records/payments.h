// Records for payments, and for the tabs of the store. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct StoreTabDto : Record {
    Text Id;
    Text Name;
    Text DisplayName;
    Text Placement;
    Text StoreFrontContext;
    int Order = 0;
    // Holds open-ended pairs of texts, so a new key needs neither a new field nor a new number in
    // payments.cpp.
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimPaymentRequest : Record {
    Text PaymentId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries no data, so the record itself can't say what was claimed; the PaymentId is in the
// request.
struct ClaimPaymentResponse : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CreatePaymentRequest : Record {
    Text Sku;
    Text UserId;
    Text DeviceToken;
    Text TrackingId;
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// PaymentId has the same name and type as the field of ClaimPaymentRequest, so it can be copied
// there unchanged.
struct CreatePaymentResponse : Record {
    Text PaymentId;
    Text Provider;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PendingPaymentsResponse : Record {
    // Plain texts instead of records, so an entry has no room for a provider or metadata.
    std::vector<Text> PendingPayments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
