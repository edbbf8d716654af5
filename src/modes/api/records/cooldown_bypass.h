#pragma once
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

// The price of not waiting: it grows evenly from the end of one segment to that of the next, and no further than the last.
struct SegmentedCooldownConfig : Record {
    struct SegmentConfig : Record {
        int MaxMinutes = 0;
        int Cost = 0;

        static const RecordType record;
        const RecordType& recordType() const override { return record; }
    };
    std::vector<Ref<SegmentConfig>> Segments;  // the shortest first

    static Ref<SegmentedCooldownConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SegmentedCooldownBypassCalculator {
    Ref<SegmentedCooldownConfig> Config;

    int CalculateCost(TimeSpan timeRemaining) const;  // 0 once it is over
};

namespace Settings {
inline const Setting<Ref<SegmentedCooldownConfig>> DuelWaitPrices{
    "segmented-cooldown-config", SegmentedCooldownConfig::Default};
inline const Setting<Ref<SegmentedCooldownConfig>> GauntletWaitPrices{
    "gauntlet-segmented-cooldown-config", SegmentedCooldownConfig::Default};
}

}
