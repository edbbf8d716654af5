#include "platform/foundation/api/records/schedules.h"
#include "platform/foundation/date_periods.h"

namespace Kindrel {

const RecordType ScheduledDate::record = RecordType::Of<ScheduledDate>("ScheduledDate", nullptr, {
    {0, "StartDate", &ScheduledDate::StartDate},
    {0, "EndDate", &ScheduledDate::EndDate},
}, {
    {100000, &UnknownScheduledDate::record},
    {100001, &FixedScheduledDate::record},
    {100002, &PeriodicScheduledDate::record},
});

const RecordType FixedScheduledDate::record = RecordType::Of<FixedScheduledDate>("FixedScheduledDate", &ScheduledDate::record, {});

const RecordType RecurringScheduledDate::record = RecordType::Of<RecurringScheduledDate>("RecurringScheduledDate", &ScheduledDate::record, {});

const RecordType PeriodicScheduledDate::record = RecordType::Of<PeriodicScheduledDate>("PeriodicScheduledDate", &RecurringScheduledDate::record, {
    {0, "Period", &PeriodicScheduledDate::Period},
});

const RecordType ScheduledDatesDto::record = RecordType::Of<ScheduledDatesDto>("ScheduledDatesDto", nullptr, {
    {1, "Schedule", &ScheduledDatesDto::Schedule},
    {2, "ActiveStartDate", &ScheduledDatesDto::ActiveStartDate},
    {3, "ActiveEndDate", &ScheduledDatesDto::ActiveEndDate},
    {4, "UnpublishDate", &ScheduledDatesDto::UnpublishDate},
});

const RecordType UnknownScheduledDate::record = RecordType::Of<UnknownScheduledDate>("UnknownScheduledDate", &ScheduledDate::record, {});

bool ScheduledDate::IsActive(DateTime date) const {
    auto [start, end] = GetActiveDates(date);
    return !(start && date < *start) && !(end && date >= *end);
}

ScheduledDate::Window PeriodicScheduledDate::GetActiveDates(DateTime date) const {
    if (!StartDate) throw InvalidOperation("A periodic schedule has no start");
    if (EndDate) date = std::min(date, *EndDate - TimeSpan(1));
    DateTime start = *StartDate;
    if (date > start) start = start + TimeSpan(GetInterval(date, start, Period) * Period.Ticks());
    DateTime end = start + Period;
    return {start, EndDate ? std::min(end, *EndDate) : end};
}

Ref<ScheduledDate> ScheduledDatesDto::GetCurrentScheduledDate(DateTime now) const {
    for (auto& date : Schedule) {
        auto start = date->GetActiveDates(now).start;
        if (date->IsActive(now) || (start && *start > now)) return date;
    }
    return Schedule.empty() ? nullptr : Schedule.back();
}

}
