// Functions about the player who is signed in, and about the player's games.
#pragma once
#include "rules/play/api/records/game.h"

namespace Lexaro {

int OwnUserId();  // 0 if nobody is signed in

// Returns the running rematch of a game if one of the players has started it, or null.
Ref<GameDetailDto> GetRematchOf(const Text& gameId);

}
