// Makes a small, blurred picture of what the window shows now, for the background of popups and dialogs.
#pragma once
#include "engine/texture.h"

namespace Engine {

Ref<Texture> BlurredScreen(int passes = 4);

}
