// The price that a player pays for skipping the waiting time before the next duel or gauntlet level.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

// At the end of each segment, the price is its Cost. Between two ends, it grows evenly with the remaining
// time. After the last segment, it stays the same.
struct SegmentedCooldownConfig : Record {
    struct SegmentConfig : Record {
        int MaxMinutes = 0;
        int Cost = 0;

        static const RecordType record;
        const RecordType& recordType() const override { return record; }
    };
    std::vector<Ref<SegmentConfig>> Segments;  // sorted by MaxMinutes

    static Ref<SegmentedCooldownConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SegmentedCooldownBypassCalculator {
    Ref<SegmentedCooldownConfig> Config;

    int CalculateCost(TimeSpan timeRemaining) const;  // 0 if no time remains
};

namespace Settings {
inline const Setting<Ref<SegmentedCooldownConfig>> DuelWaitPrices{
    "segmented-cooldown-config", SegmentedCooldownConfig::Default};
inline const Setting<Ref<SegmentedCooldownConfig>> GauntletWaitPrices{
    "gauntlet-segmented-cooldown-config", SegmentedCooldownConfig::Default};
}

}
