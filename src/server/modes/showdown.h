// Knock-out tournaments: content/server/showdown.json. Each entry is a tournament of its own, of one person against the
// computer's players. His rounds run on his client, which reports each as one turn.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// Their games are kept apart from those on a board, but have the same route for a turn.
inline bool IsShowdownGame(const Text& gameId) { return gameId.View().starts_with("showdown-"); }
Ref<Response> TakeShowdownTurn(Call& call);

}
