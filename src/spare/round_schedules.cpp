#include "spare/records/tournaments.h"
#include "spare/round_schedules.h"

namespace Kindrel {

static int DaysBetweenRounds(const SitAndGoTierScheduleDto& schedule) {
    if (!schedule.IsRepeatable) return 0;
    return schedule.RepeatInterval == RepeatInterval::Daily ? 1
        : schedule.RepeatInterval == RepeatInterval::Weekly ? 7
                                                            : 0;
}

static DateTime StartOfRound(const SitAndGoTierScheduleDto& schedule, DateTime when, int later) {
    const int days = DaysBetweenRounds(schedule);
    return days == 0 ? schedule.StartDate
                     : schedule.StartDate.AddDays(((when - schedule.StartDate).Days() / days + later) * days);
}

static bool IsOver(const SitAndGoTierScheduleDto& schedule, DateTime when) {
    return schedule.EndDate && *schedule.EndDate <= when;
}

std::optional<DateTime> ScheduledStart(const TierSchedules& schedules, int maxDuration, DateTime when) {
    for (auto& schedule : schedules) {
        if (schedule->StartDate > when || IsOver(*schedule, when)) continue;
        const DateTime start = StartOfRound(*schedule, when, 0);
        if (start.AddMinutes(maxDuration) > when) return start;
    }
    return std::nullopt;
}

std::optional<DateTime> NextScheduledStart(const TierSchedules& schedules, DateTime when) {
    std::optional<DateTime> next;
    for (auto& schedule : schedules) {
        if (IsOver(*schedule, when)) continue;
        const DateTime start =
            schedule->StartDate < when ? StartOfRound(*schedule, when, 1) : schedule->StartDate;
        if (start > when && !IsOver(*schedule, start) && (!next || start < *next)) next = start;
    }
    return next;
}

bool IsScheduledActive(const TierSchedules& schedules, int maxDuration, DateTime when) {
    return schedules.empty() || ScheduledStart(schedules, maxDuration, when);
}

}
