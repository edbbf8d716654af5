// The feature entry of the minigames, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MinigamesFeature;

// Each registers the views of one source file.
void RegisterMinigameHud();
void RegisterWordFindViews();
void RegisterTumblerViews();

}
