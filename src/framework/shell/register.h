// Registers this folder's components, so that screen files can use them.
#pragma once

namespace Harbix {

void RegisterShell();

}
