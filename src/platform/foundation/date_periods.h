// Counts whole periods of time.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

// Returns how many whole periods have passed since `start`: -1 before it, and 0 if the period is empty.
inline int64_t GetInterval(DateTime now, DateTime start, TimeSpan period) {
    if (start > now) return -1;
    return period == TimeSpan() ? 0 : (now - start).Ticks() / period.Ticks();
}

}
