// What a game's record says to the player who is signed in.
#pragma once
#include "rules/play/api/records/game.h"

namespace Lexaro {

int OwnUserId();  // 0 when nobody is signed in

// Not one that is over and done with: declined, given up before it began, or with its result already seen.
bool BelongsInList(const Ref<GameDetailDto>& game);

Ref<GameDetailDto> GetRematchOf(const Text& gameId);  // which one of the players has begun; or null

}
