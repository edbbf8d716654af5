// The threads behind RunOnPool and Worker.
#pragma once

namespace Base {

bool PoolIsIdle();  // no work runs or waits

}
