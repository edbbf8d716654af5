// The feature for the settings and the popups about the player's account, languages, picture and privacy.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature OptionsFeature;

}
