// The feature of the open match, with the services that keep it and the player's games.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MatchFeature;

}
