#include "rules/modes/api/records/coaching_settings.h"

namespace Lexaro {

const RecordType EducationMoveWarningsConfigValue::record = RecordType::Of<EducationMoveWarningsConfigValue>("EducationMoveWarningsConfigValue", nullptr, {}, {
    {100, &TooManySameTileRackLeaveEvaluationConfiguration::record},
    {101, &ComplementaryTileRackLeaveEvaluationConfiguration::record},
    {102, &SuggestedMovesAsWarningsAssessorConfiguration::record},
    {103, &NoVowelsLeaveEvaluationConfiguration::record},
    {104, &NoConsonantsLeaveEvaluationConfiguration::record},
});

const RecordType ComplementaryTileWarning::record = RecordType::Of<ComplementaryTileWarning>("ComplementaryTileWarning", nullptr, {
    {1, "Key", &ComplementaryTileWarning::Key},
    {2, "Tile", &ComplementaryTileWarning::Tile},
    {3, "Complementaries", &ComplementaryTileWarning::Complementaries},
    {4, "FeedbackOrder", &ComplementaryTileWarning::FeedbackOrder},
});

const RecordType ComplementaryTileRackLeaveEvaluationConfiguration::record = RecordType::Of<ComplementaryTileRackLeaveEvaluationConfiguration>("ComplementaryTileRackLeaveEvaluationConfiguration", &EducationMoveWarningsConfigValue::record, {
    {101, "Complements", &ComplementaryTileRackLeaveEvaluationConfiguration::Complements},
});

const RecordType NoConsonantsLeaveEvaluationConfiguration::record = RecordType::Of<NoConsonantsLeaveEvaluationConfiguration>("NoConsonantsLeaveEvaluationConfiguration", &EducationMoveWarningsConfigValue::record, {
    {101, "MinimumRackLength", &NoConsonantsLeaveEvaluationConfiguration::MinimumRackLength},
});

const RecordType NoVowelsLeaveEvaluationConfiguration::record = RecordType::Of<NoVowelsLeaveEvaluationConfiguration>("NoVowelsLeaveEvaluationConfiguration", &EducationMoveWarningsConfigValue::record, {
    {101, "MinimumRackLength", &NoVowelsLeaveEvaluationConfiguration::MinimumRackLength},
});

const RecordType SuggestedMovesAsWarningsConfiguration::record = RecordType::Of<SuggestedMovesAsWarningsConfiguration>("SuggestedMovesAsWarningsConfiguration", nullptr, {
    {1, "Key", &SuggestedMovesAsWarningsConfiguration::Key},
    {2, "WhenLeaveDoesNotContain", &SuggestedMovesAsWarningsConfiguration::WhenLeaveDoesNotContain},
    {3, "Relevancy", &SuggestedMovesAsWarningsConfiguration::Relevancy},
    {4, "FeedbackOrder", &SuggestedMovesAsWarningsConfiguration::FeedbackOrder},
});

const RecordType SuggestedMovesAsWarningsAssessorConfiguration::record = RecordType::Of<SuggestedMovesAsWarningsAssessorConfiguration>("SuggestedMovesAsWarningsAssessorConfiguration", &EducationMoveWarningsConfigValue::record, {
    {101, "SuggestedMoveConfiguration", &SuggestedMovesAsWarningsAssessorConfiguration::SuggestedMoveConfiguration},
});

const RecordType TooManySameTileRackLeaveEvaluationConfiguration::record = RecordType::Of<TooManySameTileRackLeaveEvaluationConfiguration>("TooManySameTileRackLeaveEvaluationConfiguration", &EducationMoveWarningsConfigValue::record, {
    {101, "MaxAllowed", &TooManySameTileRackLeaveEvaluationConfiguration::MaxAllowed},
});

const RecordType EducationMoveAssessmentRelevancySettings::record = RecordType::Of<EducationMoveAssessmentRelevancySettings>("EducationMoveAssessmentRelevancySettings", nullptr, {
    {1, "Multiplier", &EducationMoveAssessmentRelevancySettings::Multiplier},
    {2, "FixedValue", &EducationMoveAssessmentRelevancySettings::FixedValue},
});

const RecordType EducationMoveAssessmentSettings::record = RecordType::Of<EducationMoveAssessmentSettings>("EducationMoveAssessmentSettings", nullptr, {
    {1, "Key", &EducationMoveAssessmentSettings::Key},
    {2, "RelevancySettings", &EducationMoveAssessmentSettings::RelevancySettings},
});

const RecordType EducationMoveWarningsSetting::record = RecordType::Of<EducationMoveWarningsSetting>("EducationMoveWarningsSetting", nullptr, {
    {1, "Key", &EducationMoveWarningsSetting::Key},
    {2, "Value", &EducationMoveWarningsSetting::Value},
});

}
