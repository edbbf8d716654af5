// Finds the current and the next round of scheduled tournaments, and the price for skipping a cooldown.
#pragma once
#include "platform/foundation/api/records/schedules.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "spare/records/tournaments.h"

namespace Kindrel {

using TierSchedules = std::vector<Ref<SitAndGoTierScheduleDto>>;

// The start of the current round, if there is one. A round lasts `maxDuration` minutes.
std::optional<DateTime> ScheduledStart(const TierSchedules& schedules, int maxDuration, DateTime when);
std::optional<DateTime> NextScheduledStart(const TierSchedules& schedules, DateTime when);
// Whether there is a current round. Always true if there are no schedules.
bool IsScheduledActive(const TierSchedules& schedules, int maxDuration, DateTime when);

// The round before the one at `date`.
inline ScheduledDate::Window GetActiveDatesBefore(const PeriodicScheduledDate& schedule, DateTime date) {
    return schedule.GetActiveDates(date - schedule.Period);
}

// The price for skipping the rest of a cooldown: a fixed one, or one that depends on the minutes that remain.
inline int FlatCooldownBypassCost(TimeSpan, int baseCost) {
    return baseCost;
}
inline int LinearCooldownBypassCost(TimeSpan remaining, int baseCost) {
    return int(std::ceil(remaining.TotalMinutes() * baseCost));
}

}
