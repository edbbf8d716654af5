// A puzzle for every day and language, one game of it for each player, and a calendar of rewards for each month.
// Days begin at midnight, universal time.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "server/core/call.h"

namespace Lexaro::Server {

bool KeepsPuzzleStreak(Database& database, int userId);  // he has solved today's or yesterday's
// of past months, that he has earned and not claimed: to his inbox
void PostPuzzleRewards(Call& call);

// ---- For developers ----
// without a day, when the player opens it
void RestartPuzzle(Call& call, std::optional<int> dayNumber, GameLocale locale);
void GrantPuzzlePieces(Call& call, int pieces);

}
