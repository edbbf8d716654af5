// Overtime. The player buys it in the store, as a commodity of the category "RoundExtensions", and then spends it on his game.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct ExtendGameAction;
struct GameDetailDto;
}

namespace Lexaro::Server {

// Before the rules see the action: takes what it names out of the inventory, notes in it what that is worth, and lets a game
// that has run out go on. Null when all is well.
Ref<Error> SpendExtension(Call& call, GameDetailDto& game, ExtendGameAction& extension);

}
