// The feature entry of the showdown, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ShowdownFeature;

// register.cpp calls these. They are defined in popups.cpp, stage_views.cpp and play_views.cpp.
void RegisterShowdownPopups();
void RegisterShowdownStageViews();
void RegisterShowdownPlayViews();

}
