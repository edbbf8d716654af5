// Registers the quests and the daily chest.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ChallengesFeature;

}
