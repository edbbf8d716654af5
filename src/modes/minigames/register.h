#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MinigamesFeature;

// Its families of views, each in a file of its own.
void RegisterMinigameHud();
void RegisterWordFindViews();
void RegisterTumblerViews();

}
