// The daily puzzle: one for each day and language, and a calendar of rewards for each month. Each player has
// one game a day.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "server/core/call.h"

namespace Lexaro::Server {

// Whether the player has solved today's puzzle or yesterday's.
bool HasPuzzleStreak(Database& database, int userId);
// Posts the unclaimed rewards of past months to the caller's inbox.
void PostPuzzleRewards(Call& call);

// ---- For developers ----
// Deletes today's game and begins the puzzle of the given day. Without a day, the player can begin
// today's puzzle again.
void RestartPuzzle(Call& call, std::optional<int> dayNumber, GameLocale locale);
void GrantPuzzlePieces(Call& call, int pieces);

}
