// Tells the player when the disk takes nothing any more, and what to do. What waits is saved as soon as it can be.
#pragma once
#include "base/routine.h"
#include "base/signal.h"

namespace Lexaro {

class DiskWatch {
public:
    DiskWatch();

private:
    Routine Look(bool isFull);  // as somebody says who saves on the same disk

    Connections _connections;
    RoutineHandle _looking;
    Routines _routines;
};

}
