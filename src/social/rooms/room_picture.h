// Lets the player choose a picture on this computer, for a game room or a tournament.
#pragma once
#include "base/function.h"
#include "base/object.h"
#include "engine/texture.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Calls `onChosen` with the picture, cropped to a square. If the file isn't a picture, it tells the player so
// instead.
void ChoosePicture(Function<void(Ref<Texture>)> onChosen);

}
