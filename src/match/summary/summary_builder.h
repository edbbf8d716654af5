// Builds the match summary from the record of a finished game.
#pragma once
#include "match/summary/match_summary_model.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

MatchSummaryWinStates WinStateOf(const GameDetailDto& game, int userId);
// `canCancel` says that nobody has played yet, so giving up cancels the game and isn't a loss.
MatchSummaryGameOverReason GameOverReasonOf(const GameDetailDto& game, int userId, bool canCancel);

// The mode in which a match of that mode can be played again. While express matches are switched off, MODERN
// takes their place.
GameMode RematchModeOf(GameMode mode);
// The summary of the game on the board, from the player's point of view. The players' profiles and the result
// of a tournament may arrive later. The models raise a change then.
Ref<MatchSummaryModel> BuildMatchSummary(const GameDetailDto& game);

}
