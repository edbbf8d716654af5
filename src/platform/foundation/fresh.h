#pragma once
#include "platform/foundation/clock.h"

namespace Kindrel {

// At most so long ago. What lies further ahead was noted by a clock that was ahead.
inline bool IsFresh(DateTime since, TimeSpan limit, DateTime now = Now()) { return (now - since).Duration() <= limit; }

}
