// What the server has to do with boosts, beyond their rules.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game.h"

namespace Lexaro::Server {

// Null when the game offers it to the player now, and the player can pay the listing that is meant for it.
Ref<Error> WhyBoostRefused(const GameDetailDto& game, const BoostUsageAction& use);

// The words of wheel and spy, for the player on turn. The same board and rack always get the same ones.
void PrepareBoosts(GameDetailDto& game);

}
