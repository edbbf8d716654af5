// What a server accepts from players. Whether a play itself is allowed, the game's modules say.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Null when the player may send the action now.
Ref<Error> WhyRefused(const GameDetailDto& game, const ActionBase& action, int userId);

}
