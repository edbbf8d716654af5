// A player's counters, and the event of reaching a new level.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct LevelUpEvent : Record {
    using ServerEventData = LevelUpEvent;
    int CurrentLevel = 0;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserStats : Record {
    OrderedMap<Text, int64_t> Stats;
    DateTime LastUpdated;
    int Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserDailyStats : UserStats {
    DateTime Date = DateTime::UtcNow().AddHours(-8).Date();  // a day of these counters starts at 8:00 UTC

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
