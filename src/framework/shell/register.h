#pragma once

namespace Harbix {

void RegisterShell();  // this room's components that screen files name

}
