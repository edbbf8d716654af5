// Binders for particles.
#pragma once
#include "engine/renderer.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Particles draw a picture of their own: the material's.
void Dress(Renderer& renderer, const Ref<Material>& material);

}
