// What a game's record says to the player who is signed in.
#pragma once
#include "rules/play/api/records/game.h"

namespace Lexaro {

int OwnUserId();  // 0 when nobody is signed in

Ref<GameDetailDto> GetRematchOf(const Text& gameId);  // which one of the players has begun; or null

}
