/*
 * Works out when rounds start from a schedule's start date and its days between rounds, so no
 * rounds are stored. The search for the current round returns the first match in list order, while
 * the search for the next one keeps the earliest start of all schedules.
 */
#include "spare/records/tournaments.h"
#include "spare/round_schedules.h"

namespace Kindrel {

// Returns 0 if the schedule has only one round.
static int DaysBetweenRounds(const SitAndGoTierScheduleDto& schedule) {
    if (!schedule.IsRepeatable) return 0;
    if (schedule.RepeatInterval == RepeatInterval::Daily) return 1;
    if (schedule.RepeatInterval == RepeatInterval::Weekly) return 7;
    return 0;
}

// Returns the start of the round at `when`, or of the round that comes `later` rounds after it.
static DateTime StartOfRound(const SitAndGoTierScheduleDto& schedule, DateTime when, int later) {
    const int days = DaysBetweenRounds(schedule);
    if (days == 0) return schedule.StartDate;
    // For weekly rounds and a `when` 17 days after the start, 17 / 7 gives round 2, which starts
    // on day 14. With `later` = 1 it is round 3, on day 21.
    const int round = (when - schedule.StartDate).Days() / days + later;
    return schedule.StartDate.AddDays(round * days);
}

static bool IsOver(const SitAndGoTierScheduleDto& schedule, DateTime when) {
    return schedule.EndDate && *schedule.EndDate <= when;
}

std::optional<DateTime> ScheduledStart(const TierSchedules& schedules, int maxDuration, DateTime when) {
    for (auto& schedule : schedules) {
        // Skipping schedules that haven't begun also keeps the day difference in StartOfRound from
        // being negative.
        if (schedule->StartDate > when || IsOver(*schedule, when)) continue;
        const DateTime start = StartOfRound(*schedule, when, /*later=*/0);
        if (start.AddMinutes(maxDuration) > when) return start;
    }
    return std::nullopt;
}

std::optional<DateTime> NextScheduledStart(const TierSchedules& schedules, DateTime when) {
    std::optional<DateTime> next;
    for (auto& schedule : schedules) {
        if (IsOver(*schedule, when)) continue;
        const DateTime start =
            schedule->StartDate < when ? StartOfRound(*schedule, when, /*later=*/1) : schedule->StartDate;
        // A schedule that still runs at `when` can end before its next round, so the end is
        // checked again at `start`. A one-round schedule that has begun yields its past start and
        // drops out here.
        if (start > when && !IsOver(*schedule, start) && (!next || start < *next)) next = start;
    }
    return next;
}

bool IsScheduledActive(const TierSchedules& schedules, int maxDuration, DateTime when) {
    return schedules.empty() || ScheduledStart(schedules, maxDuration, when);
}

}
