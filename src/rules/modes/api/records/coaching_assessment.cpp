/*
 * Defines the record descriptions for the coach's judgements and statistics, by pairing the fields
 * of each record with numbers. As in coaching.cpp, these lists have to be kept in step with the
 * fields in the header.
 */
#include "rules/modes/api/records/coaching_assessment.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/coaching_settings.h"

namespace Lexaro {

RECORD(EducationAggregatedStat, Key = 1, Value = 2, Progress = 3);
RECORD(EducationMoveDto, X = 1, Y = 2, Equity = 3, Score = 4, IsVertical = 5, Word = 6, Features = 7, TotalTileScore = 8,
    Tiles = 9 | SkipAbsent, MoveKind = 10);
RECORD(EducationSuggestedMove, Key = 1, Move = 2, Relevancy = 4, Message = 5, HighlightBoardIndexes = 6,
    HighlightRackTiles = 7 | SkipAbsent, FeedbackOrder = 8, TileHighlightType = 9);
// Shares most field names with EducationSuggestedMove but not their numbers: Relevancy is 3 here
// and 4 there, so the two lists are not interchangeable.
RECORD(EducationMoveAssessmentWarning, Key = 1, Message = 2, Relevancy = 3, Parameters = 4, HighlightBoardIndexes = 5,
    HighlightRackTiles = 6 | SkipAbsent, FeedbackOrder = 7, TileHighlightType = 8);
RECORD(EducationMoveAssessmentForAction, Assessment = 1, IsPraise = 2, Warnings = 3, AssessedMove = 4);
// Number 2 is not used, and SuggestedMoves lacks the SkipAbsent that SuggestedMoveKeysEnabled has.
RECORD(EducationMoveAssessor, SuggestedMoveKeysEnabled = 1 | SkipAbsent, SuggestedMoves = 3, SuggestedMoveSettings = 4,
    PlayerMoveEquityThreshold = 5, WarningsEnabled = 6, WarningsSettings = 7, LeaveWarningsEnabled = 8,
    EquityDeriveFromRackLeaveRatio = 9, AssessorsUsingFullDictionary = 10, HighlightSuggestionsInBoard = 11,
    HighlightTilesInRack = 12);
// PraisedMoveStreak has 9, and 8 is not used.
RECORD(EducationStatsTracker, MovesCount = 1, TotalMoveScore = 2, BingoCount = 3, HookCount = 4, BestMoveScore = 5,
    PraisedMoves = 6, MistakeMoves = 7, PraisedMoveStreak = 9);
RECORD(EducationStatistics, LocalizedLabelsByKey = 1, Current = 2, Aggregations = 3 | SkipAbsent, VisibleStats = 4 | SkipAbsent);

}
