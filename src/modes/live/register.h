// The feature entry of live matches, which src/all_features.h lists, and the functions that register their
// views.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature LiveFeature;

void RegisterLiveViews();
void RegisterLiveToast();

}
