// The threads behind RunOnPool and Worker (routine.h).
#pragma once
#include "base/function.h"

namespace Base {

// Returns true when no work is running or waiting any more. In simulated time, new work begins only when this
// function is called, so that no work ends in the frame in which it was added.
bool TryFinishPoolWork();

// How many threads do the work: as many as the machine has cores, but at least 2 and at most 8.
int PoolSize();

// Like RunOnPool, for work that only speeds up the current frame: its end doesn't wake the main thread. In
// simulated time the work is dropped.
void RunHelperOnPool(Function<void()> work);

}
