#pragma once

namespace Harbix {

void RegisterMvvm();  // this room's components that screen files name

}
