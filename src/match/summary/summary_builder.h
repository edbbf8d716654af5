// Reads the summary out of a finished game.
#pragma once
#include "match/summary/match_summary_model.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

MatchSummaryWinStates WinStateOf(const GameDetailDto& game, int userId);
// `canCancel`: nobody has played yet, and giving up is no loss.
MatchSummaryGameOverReason GameOverReasonOf(const GameDetailDto& game, int userId, bool canCancel);

// The summary of the game on the board, as the player sees it. Profiles and a tournament's outcome may follow later.
Ref<MatchSummaryModel> BuildMatchSummary(const GameDetailDto& game);

}
