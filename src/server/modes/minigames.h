// The two minigames, a grid of letters and a set of reels (content/server/minigames.json). The client plays a
// round by itself, and reports the player's actions afterwards.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "server/core/call.h"

namespace Lexaro {
struct ActionBase;
struct GameDetailDto;
}

namespace Lexaro::Server {

inline bool IsMinigame(GameType type) {
    return type == GameType::RARADID || type == GameType::WORD_FIND;
}

// Creates a game that hasn't begun yet. It has no time limit.
Ref<GameDetailDto> NewMinigame(const Text& id, int userId, GameType type, GameLocale locale);

// Why the server refuses an action that the client has reported, or null if the player could have done it. If
// the action uses a boost that has a price, the player pays it here.
Ref<Error> AdmitMinigameAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action);

}
