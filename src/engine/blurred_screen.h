// What the player sees now, small and soft: what lies behind a question.
#pragma once
#include "engine/texture.h"

namespace Engine {

Ref<Texture> BlurredScreen(int passes = 4);

}
