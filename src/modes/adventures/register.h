#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature AdventuresFeature;

void NameAdventuresPopups();  // for the server's rules

}
