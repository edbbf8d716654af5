// A puzzle for every day and language, one game of it for each player, and a calendar of rewards for each month.
// Days begin at midnight, universal time.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
}

namespace Lexaro::Server {

// They are kept apart from the games on a board, but have the same routes.
Ref<GameDetailDto> TodaysPuzzle(Call& call);  // null before the player has begun it
Ref<Response> GetPuzzle(Call& call);
Ref<Response> TakePuzzleTurn(Call& call);
void ShowPuzzleResults(Call& call);
bool HasPuzzleStreak(Database& database, int userId);  // he has solved today's or yesterday's

// ---- For developers ----
void RestartPuzzle(Call& call, std::optional<int> dayNumber, GameLocale locale);  // without a day, when the player opens it
void GrantPuzzlePieces(Call& call, int pieces);


}
