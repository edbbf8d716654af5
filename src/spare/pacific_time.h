// Converts between UTC and Pacific time, in which the platform counts its days.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

DateTime UtcToPst(DateTime time);  // the result is of the kind Unspecified
DateTime PstToUtc(DateTime time);  // returns a time of the kind Utc unchanged

}
