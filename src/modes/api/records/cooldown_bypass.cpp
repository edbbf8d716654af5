#include "modes/api/records/cooldown_bypass.h"

#include "base/numbers.h"

namespace Lexaro {

const RecordType SegmentedCooldownConfig::SegmentConfig::record = RecordType::Of<SegmentConfig>("SegmentConfig", {
    RECORD_FIELDS(SegmentConfig, MaxMinutes = 1, Cost = 2)
});

RECORD(SegmentedCooldownConfig, Segments = 1);

Ref<SegmentedCooldownConfig> SegmentedCooldownConfig::Default() {
    auto config = Make<SegmentedCooldownConfig>();
    for (auto [minutes, cost] : {std::pair{1, 1}, {60, 6}, {1440, 173}, {10080, 1008}}) {
        auto& segment = *config->Segments.emplace_back(Make<SegmentConfig>());
        segment.MaxMinutes = minutes;
        segment.Cost = cost;
    }
    return config;
}

int SegmentedCooldownBypassCalculator::CalculateCost(TimeSpan timeRemaining) const {
    if (!Config) return 0;
    const double minutes = std::ceil(timeRemaining.TotalMinutes());
    double cost = 0;
    int begin = 0, costAtBegin = 0;
    for (auto& segment : Config->Segments) {
        if (minutes <= begin) break;
        if (!segment || segment->MaxMinutes <= begin) continue;
        const double minutesInSegment = std::min<double>(minutes, segment->MaxMinutes) - begin;
        cost += minutesInSegment / (segment->MaxMinutes - begin) * (segment->Cost - costAtBegin);
        begin = segment->MaxMinutes;
        costAtBegin = segment->Cost;
    }
    return RoundToInt(cost);
}

}
