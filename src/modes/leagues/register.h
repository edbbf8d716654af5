#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature LeaguesFeature;

void RegisterLeagues();  // what screen files may name

}
