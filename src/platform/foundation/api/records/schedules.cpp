#include "platform/foundation/api/records/schedules.h"

namespace Kindrel {

const RecordType ScheduledDate::record = RecordType::Of<ScheduledDate>("ScheduledDate", nullptr, {}, {
    {100000, &UnknownScheduledDate::record},
    {100001, &FixedScheduledDate::record},
    {100002, &PeriodicScheduledDate::record},
});

const RecordType FixedScheduledDate::record = RecordType::Of<FixedScheduledDate>("FixedScheduledDate", &ScheduledDate::record, {});

const RecordType RecurringScheduledDate::record = RecordType::Of<RecurringScheduledDate>("RecurringScheduledDate", &ScheduledDate::record, {});

const RecordType PeriodicScheduledDate::record = RecordType::Of<PeriodicScheduledDate>("PeriodicScheduledDate", &RecurringScheduledDate::record, {});

const RecordType ScheduledDatesDto::record = RecordType::Of<ScheduledDatesDto>("ScheduledDatesDto", nullptr, {
    {1, "Schedule", &ScheduledDatesDto::Schedule},
    {2, "ActiveStartDate", &ScheduledDatesDto::ActiveStartDate},
    {3, "ActiveEndDate", &ScheduledDatesDto::ActiveEndDate},
    {4, "UnpublishDate", &ScheduledDatesDto::UnpublishDate},
});

const RecordType UnknownScheduledDate::record = RecordType::Of<UnknownScheduledDate>("UnknownScheduledDate", &ScheduledDate::record, {});

}
