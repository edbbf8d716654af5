#include "rules/play/api/records/coaching_actions.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching_assessment.h"

namespace Lexaro {

const RecordType AssessMoveAction::record = RecordType::Of<AssessMoveAction>("AssessMoveAction", &ActionBase::record, {
    {101, "Tiles", &AssessMoveAction::Tiles},
    {102, "MoveKind", &AssessMoveAction::MoveKind},
    {103, "WordsPlayed", &AssessMoveAction::WordsPlayed},
    {104, "WasPraised", &AssessMoveAction::WasPraised},
});

const RecordType EducationQuickWordBoostAction::record = RecordType::Of<EducationQuickWordBoostAction>("EducationQuickWordBoostAction", &BoostUsageAction::record, {
    {201, "BoostListing", &EducationQuickWordBoostAction::BoostListing},
    {202, "BoostStorefrontContext", &EducationQuickWordBoostAction::BoostStorefrontContext},
    {203, "ResultMove", &EducationQuickWordBoostAction::ResultMove},
});

const RecordType EducationUndoBoostAction::record = RecordType::Of<EducationUndoBoostAction>("EducationUndoBoostAction", &BoostUsageAction::record, {
    {201, "BoostListing", &EducationUndoBoostAction::BoostListing},
    {202, "BoostStorefrontContext", &EducationUndoBoostAction::BoostStorefrontContext},
});

const RecordType EducationWordSpyBoostAction::record = RecordType::Of<EducationWordSpyBoostAction>("EducationWordSpyBoostAction", &BoostUsageAction::record, {
    {201, "BoostListing", &EducationWordSpyBoostAction::BoostListing},
    {202, "BoostStorefrontContext", &EducationWordSpyBoostAction::BoostStorefrontContext},
    {203, "ResultMove", &EducationWordSpyBoostAction::ResultMove},
    {204, "ResultHighlightBoardIndexes", &EducationWordSpyBoostAction::ResultHighlightBoardIndexes},
});

}
