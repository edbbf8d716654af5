// The record with which an account can be recovered.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// With this code, a player can open the account again after losing all devices.
struct AccountRecoveryInfo : Record {
    Text Code;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
