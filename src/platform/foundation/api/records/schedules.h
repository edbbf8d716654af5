// Schedules, which tell when something is active.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Something is active from its start until just before its end. If one of these is absent, there is no limit
// on that side. A schedule of an unknown type is always active.
struct ScheduledDate : Record {
    struct Window {
        std::optional<DateTime> start, end;
    };
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;

    // Returns the window that contains the date, or else the next one, or else the last one.
    virtual Window GetActiveDates(DateTime) const { return {}; }
    bool IsActive(DateTime date) const;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct FixedScheduledDate : ScheduledDate {
    Window GetActiveDates(DateTime) const override { return {StartDate, EndDate}; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringScheduledDate : ScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct PeriodicScheduledDate : RecurringScheduledDate {
    TimeSpan Period;  // length of the windows, which follow each other directly

    Window GetActiveDates(DateTime date) const override;  // throws if there is no StartDate

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScheduledDatesDto : Record {
    std::vector<Ref<ScheduledDate>> Schedule;
    std::optional<DateTime> ActiveStartDate;
    std::optional<DateTime> ActiveEndDate;
    std::optional<DateTime> UnpublishDate;

    // Returns the first schedule that is active or still to come. If all are over, returns the last one.
    Ref<ScheduledDate> GetCurrentScheduledDate(DateTime now) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownScheduledDate : ScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
