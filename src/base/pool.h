// The threads behind RunOnPool and Worker.
#pragma once

namespace Base {

// No work runs or waits. In simulated time work begins only when this is asked, so none ends within the frame that gave it.
bool PoolIsIdle();

}
