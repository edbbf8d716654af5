// When rounds that repeat begin, and what it costs not to wait.
#pragma once
#include "platform/foundation/api/records/schedules.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "spare/records/tournaments.h"

namespace Kindrel {

using TierSchedules = std::vector<Ref<SitAndGoTierScheduleDto>>;

// The start of the round that is under way; each lasts so many minutes.
std::optional<DateTime> ScheduledStart(const TierSchedules& schedules, int maxDuration, DateTime when);
std::optional<DateTime> NextScheduledStart(const TierSchedules& schedules, DateTime when);
// always, without a schedule
bool IsScheduledActive(const TierSchedules& schedules, int maxDuration, DateTime when);

// The round before the one that is under way.
inline ScheduledDate::Window GetActiveDatesBefore(const PeriodicScheduledDate& schedule, DateTime date) {
    return schedule.GetActiveDates(date - schedule.Period);
}

// What skipping the rest of a pause costs.
inline int FlatCooldownBypassCost(TimeSpan, int baseCost) {
    return baseCost;
}
inline int LinearCooldownBypassCost(TimeSpan remaining, int baseCost) {
    return int(std::ceil(remaining.TotalMinutes() * baseCost));
}

}
