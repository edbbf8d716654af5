// The feature entry of the boosters, which src/rooms.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature BoostsFeature;

}
