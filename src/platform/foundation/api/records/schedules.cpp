/*
 * Registers the schedule types and finds the window or schedule that counts at a given time.
 * IsActive and GetCurrentScheduledDate both build on the virtual GetActiveDates, so a new kind of
 * schedule only has to supply its windows and be registered here as a subtype.
 */
#include "platform/foundation/api/records/schedules.h"
#include "platform/foundation/date_periods.h"

namespace Kindrel {

const RecordType ScheduledDate::record = RecordType::Of<ScheduledDate>("ScheduledDate", {
    RECORD_FIELDS(ScheduledDate, StartDate = 0, EndDate = 0)
}, {
    {100000, &UnknownScheduledDate::record},
    {100001, &FixedScheduledDate::record},
    {100002, &PeriodicScheduledDate::record},
});

RECORD(FixedScheduledDate);
// Abstract, so no object has exactly this type, and it isn't among the subtypes of ScheduledDate
// above.
RECORD(RecurringScheduledDate);
RECORD(PeriodicScheduledDate, Period = 0);
RECORD(ScheduledDatesDto, Schedule = 1, ActiveStartDate = 2, ActiveEndDate = 3, UnpublishDate = 4);
RECORD(UnknownScheduledDate);

// The start belongs to the window and the end doesn't, so of two adjoining windows only one is
// active at the moment of change.
bool ScheduledDate::IsActive(DateTime date) const {
    auto [start, end] = GetActiveDates(date);
    return !(start && date < *start) && !(end && date >= *end);
}

// With a start on day 0, a period of 7 days and an end on day 10, day 8 gives the window from day
// 7 to day 10, cut short by EndDate. A date before the start gives the first window, day 0 to day
// 7.
ScheduledDate::Window PeriodicScheduledDate::GetActiveDates(DateTime date) const {
    if (!StartDate) throw InvalidOperation("A periodic schedule has no start");
    // Moves a date after the end to the last tick before it, so that the last window is returned
    // and not one beyond the end. In the example, day 20 also gives day 7 to day 10.
    if (EndDate) date = std::min(date, *EndDate - TimeSpan(1));
    DateTime start = *StartDate;
    if (date > start) start = start + TimeSpan(GetInterval(date, start, Period) * Period.Ticks());
    DateTime end = start + Period;
    return {start, EndDate ? std::min(end, *EndDate) : end};
}

// The order of the list decides, not the dates: an upcoming schedule is returned even if a later
// entry is active now. The result is null if the list is empty.
Ref<ScheduledDate> ScheduledDatesDto::GetCurrentScheduledDate(DateTime now) const {
    for (auto& date : Schedule) {
        // For a schedule that is over, this is the start of its last window, which isn't after
        // now, so the loop goes on.
        auto start = date->GetActiveDates(now).start;
        if (date->IsActive(now) || (start && *start > now)) return date;
    }
    return Schedule.empty() ? nullptr : Schedule.back();
}

}
