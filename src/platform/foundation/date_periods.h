// Dates against the device's clock, and whole periods between dates.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

inline bool IsFuture(DateTime time) { return time.ToUniversalTime() > DateTime::UtcNow(); }
inline bool IsPast(DateTime time) { return time.ToUniversalTime() < DateTime::UtcNow(); }

// Whole periods from the start to now: -1 before the start, 0 when the period is empty.
inline int64_t GetInterval(DateTime now, DateTime start, TimeSpan period) {
    if (start > now) return -1;
    return period == TimeSpan() ? 0 : (now - start).Ticks() / period.Ticks();
}

}
