#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MultiplayerFeature;

void RegisterMultiplayer();  // what screen files may name

}
