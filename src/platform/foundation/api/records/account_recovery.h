#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// The way back into an account whose devices are all lost.
struct AccountRecoveryInfo : Record {
    Text Code;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
