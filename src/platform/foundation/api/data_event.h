// The base records of data events, which tell analytics and statistics what has happened.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

struct IDataEvent : Record {};

struct UserDataEvent : IDataEvent {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
