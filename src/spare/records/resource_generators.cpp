#include "spare/records/resource_generators.h"
#include "platform/foundation/date_periods.h"

namespace Kindrel {

const RecordType PassiveResourceGenerator::record = RecordType::Of<PassiveResourceGenerator>("PassiveResourceGenerator", nullptr, {
    {1, "Interval", &PassiveResourceGenerator::Interval},
    {2, "Capacity", &PassiveResourceGenerator::Capacity},
}, {
    {100000, &UnknownPassiveResourceGenerator::record},
    {100001, &LinearCommodityResourceGenerator::record},
});

const RecordType LinearCommodityResourceGenerator::record = RecordType::Of<LinearCommodityResourceGenerator>("LinearCommodityResourceGenerator", &PassiveResourceGenerator::record, {
    {101, "CommodityKey", &LinearCommodityResourceGenerator::CommodityKey},
    {102, "Rate", &LinearCommodityResourceGenerator::Rate},
});

const RecordType UnknownPassiveResourceGenerator::record = RecordType::Of<UnknownPassiveResourceGenerator>("UnknownPassiveResourceGenerator", &PassiveResourceGenerator::record, {});

int64_t PassiveResourceGenerator::GetElapsedIntervals(DateTime now, std::optional<DateTime> epoch) const {
    if (Interval == TimeSpan()) return 0;
    int64_t most = Capacity.Ticks() / Interval.Ticks();
    return epoch ? std::min(GetInterval(now, *epoch, Interval), most) : most;
}

TimeSpan PassiveResourceGenerator::GetTimeElapsedInInterval(DateTime now, std::optional<DateTime> epoch) const {
    if (Interval == TimeSpan() || !epoch || now >= *epoch + Capacity) return {};
    return now - *epoch - TimeSpan(GetInterval(now, *epoch, Interval) * Interval.Ticks());
}

}
