// Leaves of a player's data on this device only what the platform's services keep: who he is.
#pragma once

namespace Harbix {

void ClearAllExceptUserData();

}
