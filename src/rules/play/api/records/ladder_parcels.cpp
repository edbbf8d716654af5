/*
 * Lists the numbered fields of the settings and the state of duels, gauntlets and adventures.
 * Settings and boards derive directly from Record and count from 1. The parcels derive from
 * DataParcel and use numbers above 100.
 */
#include "rules/play/api/records/ladder_parcels.h"

#include "modes/api/enums/tree_climb.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

RECORD(DuelModuleConfig, TurnDuration = 1, TurnCount = 2, PassOnExpireTurnLimit = 3);
RECORD(GauntletModuleConfig, AvailablePurchases = 1, ScorePercentilePerBoardDifficulty = 2, RemainingBoardBonus = 3);
// Starts at 102, unlike the other parcels here. Don't renumber it to match them, or data written
// with 102 would no longer fit.
RECORD(DisabledSquaresDataParcel, BoardIndexes = 102);
RECORD(FinishLineDataParcel, FinishLines = 101);
RECORD(GauntletBoard, BoardLayout = 1, BoardState = 2, Rack = 3, TileBag = 4, BoardId = 5, Difficulty = 6, ExpectedScore = 7);
// The numbers skip 103. New fields should take a number above 115, not one between these.
RECORD(GauntletDataParcel, TreeClimbKey = 101, PlayerSegment = 102, CurrentLevel = 104, BoardIndex = 105,
    ExtensionsRemaining = 106, TargetScore = 107, Boards = 108, ExtraBoards = 109, ExtraBoardIndex = 110,
    RemaininigBoardBonus = 111, BoardsPlayed = 112, CurrentBoardId = 113, BoardDistributionConfigId = 114, CurrentScore = 115);
RECORD(GoldenTileDataParcel, BoardIndexes = 101, GeneratedTilesPerPlayer = 102, GoldenTileScore = 103);
RECORD(PremiumSquareGeneratorDataParcel, BoardIndexes = 101, BonusAmount = 102, PlayerGenerated = 104);
RECORD(RandomPremiumSquareDataParcel, PremiumSquares = 101);
RECORD(TargetScoreDataParcel, TargetScore = 101, StatusOnExpire = 102);
RECORD(WinningConditionsDataParcel, TargetConditions = 101, ReachedConditions = 102, AllConditions = 103);

}
