/*
 * Lists the numbered fields of small records such as special tiles, overtime and rack leaves.
 */
#include "rules/play/api/records/game_state.h"

#include "rules/board/api/enums/board.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

RECORD(BoardRandomPremiumSquare, Type = 1, IsSpinning = 2);
RECORD(GoldenTile, SourceBoardIndex = 1, Letter = 2, Score = 3);
// The numbers are written out and needn't be consecutive: 2 is not in use here. PenaltyScore must
// keep 3 for existing data to stay readable.
RECORD(OverTimeLimitCurrentState, TimeLimitSecondsLeft = 1, PenaltyScore = 3);
RECORD(PlayerGeneratedPremiumSquares, SourceSquareGenerated = 1);
RECORD(CalculatedRackLeaves, Rack = 1 | SkipAbsent, Data = 2);
RECORD(SwapTilesV2UserContext, ProactiveHintConfig = 1, Message = 2, RecommendedTiles = 3, PreviousTiles = 4, ContextType = 5);
RECORD(Wheel, Data = 1);
RECORD(DailyPuzzleDPCRewardedEvent, RewardInboxId = 1);
RECORD(AnagramFinderRequest, Locale = 1, Input = 2);

}
