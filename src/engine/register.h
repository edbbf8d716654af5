#pragma once

namespace Engine {

// Enters the engine's components and assets, for content files to name. Again does no harm.
void RegisterEngine();

}
