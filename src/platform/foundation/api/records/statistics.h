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
    DateTime Date = DateTime::UtcNow().AddHours(-8).Date();  // a day of counters ends at midnight in the west

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
