/*
 * Numbers the fields of the coaching actions: AssessMoveAction, which derives from ActionBase,
 * counts from 101, while the boosts count from 201 and have their entries in the table of
 * BoostUsageAction.
 */
#include "rules/play/api/records/coaching_actions.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching_assessment.h"

namespace Lexaro {

RECORD(AssessMoveAction, Tiles = 101, MoveKind = 102, WordsPlayed = 103, WasPraised = 104);
RECORD(EducationQuickWordBoostAction, BoostListing = 201, BoostStorefrontContext = 202, ResultMove = 203);
RECORD(EducationUndoBoostAction, BoostListing = 201, BoostStorefrontContext = 202);
RECORD(EducationWordSpyBoostAction, BoostListing = 201, BoostStorefrontContext = 202, ResultMove = 203,
    ResultHighlightBoardIndexes = 204);

}
