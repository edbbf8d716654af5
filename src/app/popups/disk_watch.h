// Tells the player when nothing can be saved to disk, and what to do about it. Once the disk works again,
// it saves everything that had to wait.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class DiskWatch {
public:
    DiskWatch();

private:
    // Warns the player until the disk can be written to. `isReportedFull`: the game server has reported a
    // full disk.
    Routine WarnUntilWritable(bool isReportedFull);

    Connections _connections;
    RoutineHandle _warning;
    Routines _routines;
};

}
