#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct PassiveResourceGenerator : Record {
    TimeSpan Interval;  // makes one batch
    TimeSpan Capacity;  // makes as many as are kept

    // How many batches wait to be collected at most so long after the epoch. Without one the generator is full.
    int64_t GetElapsedIntervals(DateTime now, std::optional<DateTime> epoch) const;
    // on the batch under way
    TimeSpan GetTimeElapsedInInterval(DateTime now, std::optional<DateTime> epoch) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LinearCommodityResourceGenerator : PassiveResourceGenerator {
    Text CommodityKey;
    Decimal Rate;  // for each interval

    int Amount(int64_t elapsedIntervals) const { return (Rate * Decimal(elapsedIntervals)).ToInt(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownPassiveResourceGenerator : PassiveResourceGenerator {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
