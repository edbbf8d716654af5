#include "modes/api/records/adventures.h"

#include "modes/api/enums/adventures.h"
#include "modes/api/enums/tree_climb.h"

namespace Lexaro {

const RecordType AdventuresWinningConditions::record = RecordType::Of<AdventuresWinningConditions>("AdventuresWinningConditions", nullptr, {
    {1, "MovementsCount", &AdventuresWinningConditions::MovementsCount},
    {2, "ScoreGoal", &AdventuresWinningConditions::ScoreGoal},
    {3, "FinishLine", &AdventuresWinningConditions::FinishLine},
    {4, "CompleteAllConditions", &AdventuresWinningConditions::CompleteAllConditions},
    {5, "RunDifficultyUnmodifiable", &AdventuresWinningConditions::RunDifficultyUnmodifiable},
});

const RecordType AdventuresLivesResetRequest::record = RecordType::Of<AdventuresLivesResetRequest>("AdventuresLivesResetRequest", nullptr, {
    {1, "TreeKey", &AdventuresLivesResetRequest::TreeKey},
});

}
