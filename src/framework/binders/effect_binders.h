// Changes the look of renderers, for the binders that do so.
#pragma once
#include "engine/renderer.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Sets the renderer's material. Particles also get a sprite, which is made from the material's texture.
void SetMaterial(Renderer& renderer, const Ref<Material>& material);

}
