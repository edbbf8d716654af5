#include "rules/modes/api/records/coaching.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "rules/modes/api/enums/coaching.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

const RecordType Teacher::record = RecordType::Of<Teacher>("Teacher", nullptr, {
    {1, "Player", &Teacher::Player},
    {2, "Difficulty", &Teacher::Difficulty},
    {3, "IsLocked", &Teacher::IsLocked},
});

const RecordType CoachingLevel::record = RecordType::Of<CoachingLevel>("CoachingLevel", nullptr, {
    {1, "Key", &CoachingLevel::Key},
    {2, "Name", &CoachingLevel::Name},
    {3, "Teachers", &CoachingLevel::Teachers, SkipAbsent},
});

const RecordType EducationGlossaryItemBlock::record = RecordType::Of<EducationGlossaryItemBlock>("EducationGlossaryItemBlock", nullptr, {
    {1, "ContentType", &EducationGlossaryItemBlock::ContentType},
    {2, "Content", &EducationGlossaryItemBlock::Content},
});

const RecordType EducationGlossaryTopic::record = RecordType::Of<EducationGlossaryTopic>("EducationGlossaryTopic", nullptr, {
    {1, "Key", &EducationGlossaryTopic::Key},
    {2, "Title", &EducationGlossaryTopic::Title},
    {4, "Blocks", &EducationGlossaryTopic::Blocks, SkipAbsent},
    {5, "Description", &EducationGlossaryTopic::Description},
    {6, "TopicLogo", &EducationGlossaryTopic::TopicLogo},
});

const RecordType EducationGlossaryCategory::record = RecordType::Of<EducationGlossaryCategory>("EducationGlossaryCategory", nullptr, {
    {1, "Key", &EducationGlossaryCategory::Key},
    {2, "Title", &EducationGlossaryCategory::Title},
    {3, "Topics", &EducationGlossaryCategory::Topics, SkipAbsent},
});

const RecordType EducationGlossaryResponse::record = RecordType::Of<EducationGlossaryResponse>("EducationGlossaryResponse", nullptr, {
    {1, "Categories", &EducationGlossaryResponse::Categories, SkipAbsent},
});

const RecordType EducationOptionsResponse::record = RecordType::Of<EducationOptionsResponse>("EducationOptionsResponse", nullptr, {
    {1, "ExistingGameId", &EducationOptionsResponse::ExistingGameId},
    {2, "CoachingLevels", &EducationOptionsResponse::CoachingLevels, SkipAbsent},
    {3, "RecommendedTeacherId", &EducationOptionsResponse::RecommendedTeacherId},
});

const RecordType EducationStatAggregation::record = RecordType::Of<EducationStatAggregation>("EducationStatAggregation", nullptr, {
    {1, "AggregatedGames", &EducationStatAggregation::AggregatedGames},
    {2, "AggregatedStats", &EducationStatAggregation::AggregatedStats, SkipAbsent},
});

const RecordType EducationStatisticsResponse::record = RecordType::Of<EducationStatisticsResponse>("EducationStatisticsResponse", nullptr, {
    {1, "LocalizedLabelsByKey", &EducationStatisticsResponse::LocalizedLabelsByKey},
    {2, "Aggregations", &EducationStatisticsResponse::Aggregations, SkipAbsent},
});

const RecordType EducationDataParcel::record = RecordType::Of<EducationDataParcel>("EducationDataParcel", &DataParcel::record, {
    {101, "CoachingLevelId", &EducationDataParcel::CoachingLevelId},
    {102, "TeacherUserId", &EducationDataParcel::TeacherUserId},
    {103, "RackLeaves", &EducationDataParcel::RackLeaves},
    {104, "ShouldUseCommonDictionary", &EducationDataParcel::ShouldUseCommonDictionary},
    {105, "MoveAssessor", &EducationDataParcel::MoveAssessor},
    {106, "Status", &EducationDataParcel::Status},
    {107, "LastAssessment", &EducationDataParcel::LastAssessment},
    {110, "PraiseMessagesForAssessmentKeys", &EducationDataParcel::PraiseMessagesForAssessmentKeys},
    {111, "MessagesForWarningKeys", &EducationDataParcel::MessagesForWarningKeys},
    {112, "Statistics", &EducationDataParcel::Statistics},
    {113, "MessagesLanguage", &EducationDataParcel::MessagesLanguage},
    {114, "MistakeMessagesForTileSwap", &EducationDataParcel::MistakeMessagesForTileSwap},
    {115, "MistakeMessagesForTurPass", &EducationDataParcel::MistakeMessagesForTurPass},
});

}
