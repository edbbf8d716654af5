#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature StartupFeature;

void RegisterStartup();  // what screen files may name

}
