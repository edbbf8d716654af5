/*
 * Numbers the fields of the coaching records and tells the abstract config value which subclasses
 * may stand behind it. An EducationMoveWarningsSetting holds such a value, so the subclass list
 * links each number to a concrete type. The list and the field numbers are separate: 101 is a
 * subclass in the first and a field in several RECORD lines.
 */
#include "rules/modes/api/records/coaching_settings.h"

namespace Lexaro {

// The first braces are empty because the base has no fields. Only addresses are taken, so the
// subclass records may be defined further down.
const RecordType EducationMoveWarningsConfigValue::record = RecordType::Of<EducationMoveWarningsConfigValue>("EducationMoveWarningsConfigValue", {}, {
    {100, &TooManySameTileRackLeaveEvaluationConfiguration::record},
    {101, &ComplementaryTileRackLeaveEvaluationConfiguration::record},
    {102, &SuggestedMovesAsWarningsAssessorConfiguration::record},
    {103, &NoVowelsLeaveEvaluationConfiguration::record},
    {104, &NoConsonantsLeaveEvaluationConfiguration::record},
});

RECORD(ComplementaryTileWarning, Key = 1, Tile = 2, Complementaries = 3, FeedbackOrder = 4);
RECORD(ComplementaryTileRackLeaveEvaluationConfiguration, Complements = 101);
RECORD(NoConsonantsLeaveEvaluationConfiguration, MinimumRackLength = 101);
RECORD(NoVowelsLeaveEvaluationConfiguration, MinimumRackLength = 101);
RECORD(SuggestedMovesAsWarningsConfiguration, Key = 1, WhenLeaveDoesNotContain = 2, Relevancy = 3, FeedbackOrder = 4);
RECORD(SuggestedMovesAsWarningsAssessorConfiguration, SuggestedMoveConfiguration = 101);
RECORD(TooManySameTileRackLeaveEvaluationConfiguration, MaxAllowed = 101);
RECORD(EducationMoveAssessmentRelevancySettings, Multiplier = 1, FixedValue = 2);
RECORD(EducationMoveAssessmentSettings, Key = 1, RelevancySettings = 2);
RECORD(EducationMoveWarningsSetting, Key = 1, Value = 2);

}
