// The time on the west coast of the United States, by which the platform's days end.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

DateTime UtcToPst(DateTime time);  // of unspecified kind
DateTime PstToUtc(DateTime time);  // one that is marked as UTC is left alone

}
