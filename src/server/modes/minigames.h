// The grid and the reels: content/server/minigames.json. The client plays a round by itself and tells it afterwards.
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

// Not begun, and without a clock.
Ref<GameDetailDto> NewMinigame(const Text& id, int userId, GameType type, GameLocale locale);

// Null when a player could have made it. A boost is paid for here.
Ref<Error> WhyRefusedInMinigame(Call& call, GameDetailDto& game, const Ref<ActionBase>& action);

}
