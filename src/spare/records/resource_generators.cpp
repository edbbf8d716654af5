/*
 * Works out from two times how much a passive generator has produced, without keeping any running
 * state. Both methods use only Interval, Capacity and the times that the caller passes in. The
 * record of the base type also lists the derived types by number.
 */
#include "spare/records/resource_generators.h"
#include "platform/foundation/date_periods.h"

namespace Kindrel {

// The derived records are defined further down and may not be initialised yet, so only their
// addresses are taken here.
const RecordType PassiveResourceGenerator::record = RecordType::Of<PassiveResourceGenerator>(
    "PassiveResourceGenerator", {RECORD_FIELDS(PassiveResourceGenerator, Interval = 1, Capacity = 2)},
    {
        {100000, &UnknownPassiveResourceGenerator::record},
        {100001, &LinearCommodityResourceGenerator::record},
    });

RECORD(LinearCommodityResourceGenerator, CommodityKey = 101, Rate = 102);
RECORD(UnknownPassiveResourceGenerator);

int64_t PassiveResourceGenerator::GetElapsedIntervals(DateTime now, std::optional<DateTime> epoch) const {
    // Guards the division below against a zero interval.
    if (Interval == TimeSpan()) return 0;
    // Integer division drops a partial last batch: a capacity of 10 hours with an interval of 3
    // hours gives at most 3.
    int64_t most = Capacity.Ticks() / Interval.Ticks();
    return epoch ? std::min(GetInterval(now, *epoch, Interval), most) : most;
}

TimeSpan PassiveResourceGenerator::GetTimeElapsedInInterval(
    DateTime now, std::optional<DateTime> epoch) const {
    // The epoch is tested before it is read. At exactly epoch + Capacity the generator already
    // counts as full.
    if (Interval == TimeSpan() || !epoch || now >= *epoch + Capacity) return {};
    // Takes the whole intervals off the elapsed time: 7 hours after the epoch, 2 intervals of 3
    // hours take off 6 hours and leave 1.
    return now - *epoch - TimeSpan(GetInterval(now, *epoch, Interval) * Interval.Ticks());
}

}
