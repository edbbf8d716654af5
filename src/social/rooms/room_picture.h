// A picture of this computer for a room or a tournament.
#pragma once
#include "engine/texture.h"

namespace Lexaro {

// cut to a square; not called for what is no picture
void ChoosePicture(Function<void(Ref<Texture>)> chosen);

}
