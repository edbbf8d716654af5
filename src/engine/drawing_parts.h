#pragma once

namespace Engine {

// Enters what is seen, components and assets, for content files to name.
void RegisterDrawing();

}
