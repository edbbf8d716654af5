// Declares the startup feature, for src/all_features.h.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature StartupFeature;

void RegisterStartup();  // registers the components that screen files can use

}
