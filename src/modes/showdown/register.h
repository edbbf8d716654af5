#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ShowdownFeature;

// Its families of views, each in the file of that name.
void RegisterShowdownPopups();
void RegisterShowdownStageViews();
void RegisterShowdownPlayViews();

}
