#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct ScheduledDate : Record {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct FixedScheduledDate : ScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringScheduledDate : ScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct PeriodicScheduledDate : RecurringScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScheduledDatesDto : Record {
    std::vector<Ref<ScheduledDate>> Schedule;
    std::optional<DateTime> ActiveStartDate;
    std::optional<DateTime> ActiveEndDate;
    std::optional<DateTime> UnpublishDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownScheduledDate : ScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
