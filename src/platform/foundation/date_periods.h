// Whole periods between dates.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

// Whole periods from the start to now: -1 before the start, 0 when the period is empty.
inline int64_t GetInterval(DateTime now, DateTime start, TimeSpan period) {
    if (start > now) return -1;
    return period == TimeSpan() ? 0 : (now - start).Ticks() / period.Ticks();
}

}
