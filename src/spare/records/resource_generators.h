// Records for generators that produce commodities as time passes. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct PassiveResourceGenerator : Record {
    TimeSpan Interval;  // the time in which one batch is produced
    TimeSpan Capacity;  // the time after which the generator is full and stops

    // Returns how many batches have been produced since `epoch`, until the generator was full. Without an
    // epoch, the generator counts as full.
    int64_t GetElapsedIntervals(DateTime now, std::optional<DateTime> epoch) const;
    // Returns how long the generator has worked on the current batch, or 0 if it is full.
    TimeSpan GetTimeElapsedInInterval(DateTime now, std::optional<DateTime> epoch) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LinearCommodityResourceGenerator : PassiveResourceGenerator {
    Text CommodityKey;
    Decimal Rate;  // quantity per interval

    int Amount(int64_t elapsedIntervals) const { return (Rate * Decimal(elapsedIntervals)).ToInt(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownPassiveResourceGenerator : PassiveResourceGenerator {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
