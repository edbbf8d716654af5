/*
 * Holds the settings of passive resource generators: two time spans in the base, to which the
 * linear kind adds a commodity and a decimal rate.
 */
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct PassiveResourceGenerator : Record {
    TimeSpan Interval;
    TimeSpan Capacity;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

/* If Interval or Capacity comes before the subtype's part, the reader first creates the base, then
   copies its fields into a new record of this type. */
struct LinearCommodityResourceGenerator : PassiveResourceGenerator {
    Text CommodityKey;
    Decimal Rate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownPassiveResourceGenerator : PassiveResourceGenerator {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
