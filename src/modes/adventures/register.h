// The feature for adventures, a mode in which the player goes from one level to the next.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature AdventuresFeature;

void NameAdventuresPopups();  // registers the popups that the server's rules can open

}
