// Express games: a small board and few turns, as content/server/express.json says.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
}

namespace Lexaro::Server {

Ref<Response> ListExpressEvents(Call& call);

// By the event with that key, while it runs; else as the settings say. It is not started yet.
Ref<GameDetailDto> NewExpressGame(const Text& id, const std::vector<int>& players, GameLocale locale, const Text& eventKey);

}
