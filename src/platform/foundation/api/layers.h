// The layers of the program. Each is a namespace that imports the layers below it, so that their names need
// no qualifier. If a layer declares a name of its own, this hides the imported one.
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
