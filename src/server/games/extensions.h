// Extensions add turns or time to a game. The player buys them in the store, as commodities of the category
// "RoundExtensions", and then spends them on a game.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct ExtendGameAction;
struct GameDetailDto;
}

namespace Lexaro::Server {

// Must be called before the rules process the action. Takes the extension from the player's inventory, writes
// the turns and the time that it adds into the action, and reopens a game that has run out of them. Returns
// null if all went well.
Ref<Error> SpendExtension(Call& call, GameDetailDto& game, ExtendGameAction& extension);

}
