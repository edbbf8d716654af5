// Registers the engine's components and assets, so that content files can use them.
#pragma once

namespace Engine {

// May be called more than once.
void RegisterEngine();

}
