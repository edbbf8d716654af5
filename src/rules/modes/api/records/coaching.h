// Records for games with a coach: what players can choose, the glossary, statistics, and the state of a game.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/modes/api/enums/coaching.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

// Names are enough for the Ref fields below. Code that reaches into these records has to include
// their headers, as coaching.cpp does.
struct BasePlayer;
struct CalculatedRackLeaves;
struct CompressedImageDto;
struct EducationAggregatedStat;
struct EducationMoveAssessmentForAction;
struct EducationMoveAssessor;
struct EducationStatistics;

struct Teacher : Record {
    Ref<BasePlayer> Player;
    Text Difficulty;
    bool IsLocked = false;

    // Defined by the RECORD line in coaching.cpp, where a new field has to be listed as well.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Groups the teachers that are offered at one level; each of them can be locked separately.
struct CoachingLevel : Record {
    Text Key;
    Text Name;
    std::vector<Ref<Teacher>> Teachers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationGlossaryItemBlock : Record {
    EducationGlossaryContentType ContentType{};
    Text Content;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationGlossaryTopic : Record {
    Text Key;
    Text Title;
    std::vector<Ref<EducationGlossaryItemBlock>> Blocks;
    Text Description;
    // Null unless a logo has been set.
    Ref<CompressedImageDto> TopicLogo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationGlossaryCategory : Record {
    Text Key;
    Text Title;
    std::vector<Ref<EducationGlossaryTopic>> Topics;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The root of a tree with three levels: categories hold topics, and topics hold the blocks of
// content.
struct EducationGlossaryResponse : Record {
    std::vector<Ref<EducationGlossaryCategory>> Categories;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationOptionsResponse : Record {
    Text ExistingGameId;
    std::vector<Ref<CoachingLevel>> CoachingLevels;
    // Has no value if nobody is recommended, so no user id needs to be reserved for that case.
    std::optional<int> RecommendedTeacherId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Pairs a number of games with their statistics, which have the same type as the result of
// EducationStatsTracker::Aggregate.
struct EducationStatAggregation : Record {
    int AggregatedGames = 0;
    std::vector<Ref<EducationAggregatedStat>> AggregatedStats;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the labels and aggregations of EducationStatistics, but neither its running tracker nor its
// list of visible statistics.
struct EducationStatisticsResponse : Record {
    OrderedMap<Text, Text> LocalizedLabelsByKey;
    std::vector<Ref<EducationStatAggregation>> Aggregations;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The coach's part of the state of a game: what moves are judged with, the last verdict, the
// running statistics, and the texts for feedback.
struct EducationDataParcel : DataParcel {
    Text CoachingLevelId;
    int TeacherUserId = 0;
    Ref<CalculatedRackLeaves> RackLeaves;
    bool ShouldUseCommonDictionary = false;
    Ref<EducationMoveAssessor> MoveAssessor;
    // Starts as Ready, the enumerator with value 0.
    EducationDataStatus Status{};
    // Null in a new parcel, so readers have to check it before the first assessment.
    Ref<EducationMoveAssessmentForAction> LastAssessment;
    OrderedMap<Text, Text> PraiseMessagesForAssessmentKeys;
    OrderedMap<Text, Text> MessagesForWarningKeys;
    Ref<EducationStatistics> Statistics;
    Text MessagesLanguage;
    // Swaps and passes have texts of their own, in line with the kinds Swap and Pass of
    // AssessMoveKind.
    OrderedMap<Text, Text> MistakeMessagesForTileSwap;
    OrderedMap<Text, Text> MistakeMessagesForTurPass;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
