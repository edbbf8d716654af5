#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ContactsFeature;  // friends whom the player knows by telephone

}
