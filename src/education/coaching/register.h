#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CoachingFeature;

void RegisterCoaching();  // what screen files may name

}
