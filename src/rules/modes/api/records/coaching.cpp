/*
 * Defines the record descriptions that recordType() returns for the coach's games, by pairing the
 * fields of each record with numbers. SkipAbsent is combined with the number of a field, here for
 * the fields that are vectors.
 */
#include "rules/modes/api/records/coaching.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "rules/modes/api/enums/coaching.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

RECORD(Teacher, Player = 1, Difficulty = 2, IsLocked = 3);
RECORD(CoachingLevel, Key = 1, Name = 2, Teachers = 3 | SkipAbsent);
RECORD(EducationGlossaryItemBlock, ContentType = 1, Content = 2);
// The numbers follow neither the order of declaration nor a gapless count: Blocks has 4, and 3 is
// not used.
RECORD(EducationGlossaryTopic, Key = 1, Title = 2, Blocks = 4 | SkipAbsent, Description = 5, TopicLogo = 6);
RECORD(EducationGlossaryCategory, Key = 1, Title = 2, Topics = 3 | SkipAbsent);
RECORD(EducationGlossaryResponse, Categories = 1 | SkipAbsent);
RECORD(EducationOptionsResponse, ExistingGameId = 1, CoachingLevels = 2 | SkipAbsent, RecommendedTeacherId = 3);
RECORD(EducationStatAggregation, AggregatedGames = 1, AggregatedStats = 2 | SkipAbsent);
RECORD(EducationStatisticsResponse, LocalizedLabelsByKey = 1, Aggregations = 2 | SkipAbsent);
// The only record here that derives from DataParcel. Its numbers start at 101 and leave out 108
// and 109.
RECORD(EducationDataParcel, CoachingLevelId = 101, TeacherUserId = 102, RackLeaves = 103, ShouldUseCommonDictionary = 104,
    MoveAssessor = 105, Status = 106, LastAssessment = 107, PraiseMessagesForAssessmentKeys = 110, MessagesForWarningKeys = 111,
    Statistics = 112, MessagesLanguage = 113, MistakeMessagesForTileSwap = 114, MistakeMessagesForTurPass = 115);

}
