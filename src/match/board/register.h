// Registers the components of the match screen.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature BoardFeature;

}
