#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// When something timed is live: from the start on, until the end. What is absent is open; an unknown kind is always live.
struct ScheduledDate : Record {
    struct Window {
        std::optional<DateTime> start, end;
    };
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;

    // the one under way, else the next or the last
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
    TimeSpan Period;  // one window follows the other

    Window GetActiveDates(DateTime date) const override;  // needs a StartDate

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScheduledDatesDto : Record {
    std::vector<Ref<ScheduledDate>> Schedule;
    std::optional<DateTime> ActiveStartDate;
    std::optional<DateTime> ActiveEndDate;
    std::optional<DateTime> UnpublishDate;

    // The first that is live or still to come, else the last.
    Ref<ScheduledDate> GetCurrentScheduledDate(DateTime now) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownScheduledDate : ScheduledDate {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
