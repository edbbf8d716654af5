/*
 * Lists the members of both records for adventures, each with a number that is unique within its
 * record.
 */
#include "modes/api/records/adventures.h"

#include "modes/api/enums/adventures.h"
#include "modes/api/enums/tree_climb.h"

namespace Lexaro {

RECORD(AdventuresWinningConditions, MovementsCount = 1, ScoreGoal = 2, FinishLine = 3, CompleteAllConditions = 4,
    RunDifficultyUnmodifiable = 5);
RECORD(AdventuresLivesResetRequest, TreeKey = 1);

}
