// Records for verifying a phone number, and for finding players by the phone numbers in an address book.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct SynchronizeRequest : Record {
    std::vector<Text> PhoneNumbers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SynchronizeResponse : Record {
    OrderedMap<Text, int> PhoneNumbersToUserIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AuthenticateRequest : Record {
    Text CountryCode;
    Text PhoneNumber;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VerifyRequest : Record {
    Text Code;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
