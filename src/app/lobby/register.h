// The feature for the lobby, its tooltips and the creation of games.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature LobbyFeature;

}
