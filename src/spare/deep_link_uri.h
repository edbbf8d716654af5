// Creates links that lead from outside to a place in the game, such as "lexaroqz://GAME/17".
#pragma once
#include "app/lobby/api/enums/lobby.h"

namespace Lexaro {

// Returns an absent text for the route UNKNOWN. A link for ACCOUNT contains a recovery code: `routeId` or, if
// that is empty, the one in the settings.
Text GetUriFromDeeplinkRoute(TopLevelRoute route, const Text& routeId,
    NewGameRoutes newGame = NewGameRoutes::NONE, ExistingGameRoutes existingGame = ExistingGameRoutes::NONE);

}
