// Lets the player choose a picture on this computer, for a game room or a tournament.
#pragma once
#include "engine/texture.h"

namespace Lexaro {

// Calls `chosen` with the picture, cropped to a square. If the file isn't a picture, it tells the player so
// instead.
void ChoosePicture(Function<void(Ref<Texture>)> chosen);

}
