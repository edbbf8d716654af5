// The feature for the weekly rankings.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature LeaderboardsFeature;

}
