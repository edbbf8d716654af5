// The threads behind RunOnPool and Worker.
#pragma once
#include "base/function.h"

namespace Base {

// No work runs or waits. In simulated time work begins only when this is asked, so none ends within the frame that gave it.
bool PoolIsIdle();

// As RunOnPool, for what ends within the frame: no other one has to begin for it.
void HelpOnPool(Function<void()> work);

}
