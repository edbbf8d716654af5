#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MastersFeature;

void RegisterMasters();  // what screen files may name

}
