// A link from outside to a place in the game, as a web page or a notice carries it: "lexaroqz://GAME/17".
#pragma once
#include "app/lobby/api/enums/lobby.h"

namespace Lexaro {

// Absent for a route that is none. An account without a code gets the one of the settings.
Text GetUriFromDeeplinkRoute(TopLevelRoute route, const Text& routeId,
    NewGameRoutes newGame = NewGameRoutes::NONE, ExistingGameRoutes existingGame = ExistingGameRoutes::NONE);

}
