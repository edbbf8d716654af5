// The feature entry of blitz games, which src/rooms.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature BlitzFeature;

}
