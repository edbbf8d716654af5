// Each maker's layer is a namespace and imports the one below, so that names need no qualifier. A type declared in the
// layer itself wins.
#pragma once

namespace Base {}
namespace Engine {
using namespace Base;
}
namespace Kindrel {
using namespace Base;
}  // platform
namespace Corvane {
using namespace Kindrel;
using namespace Engine;
}  // SDK
namespace Harbix {
using namespace Kindrel;
using namespace Engine;
}  // framework
namespace Lexaro {
using namespace Harbix;
}  // the game
