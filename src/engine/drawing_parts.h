// Registers the components and assets that draw something, so that content files can name them.
#pragma once

namespace Engine {

void RegisterDrawing();

}
