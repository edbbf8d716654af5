// Deletes the data on this device, except the files of the platform's services. They tell who the player is.
#pragma once

namespace Harbix {

void ClearAllExceptUserData();

}
