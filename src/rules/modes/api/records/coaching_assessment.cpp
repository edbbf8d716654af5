#include "rules/modes/api/records/coaching_assessment.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/coaching_settings.h"

namespace Lexaro {

const RecordType EducationAggregatedStat::record = RecordType::Of<EducationAggregatedStat>("EducationAggregatedStat", nullptr, {
    {1, "Key", &EducationAggregatedStat::Key},
    {2, "Value", &EducationAggregatedStat::Value},
    {3, "Progress", &EducationAggregatedStat::Progress},
});

const RecordType EducationMoveDto::record = RecordType::Of<EducationMoveDto>("EducationMoveDto", nullptr, {
    {1, "X", &EducationMoveDto::X},
    {2, "Y", &EducationMoveDto::Y},
    {3, "Equity", &EducationMoveDto::Equity},
    {4, "Score", &EducationMoveDto::Score},
    {5, "IsVertical", &EducationMoveDto::IsVertical},
    {6, "Word", &EducationMoveDto::Word},
    {7, "Features", &EducationMoveDto::Features},
    {8, "TotalTileScore", &EducationMoveDto::TotalTileScore},
    {9, "Tiles", &EducationMoveDto::Tiles, SkipAbsent},
    {10, "MoveKind", &EducationMoveDto::MoveKind},
});

const RecordType EducationSuggestedMove::record = RecordType::Of<EducationSuggestedMove>("EducationSuggestedMove", nullptr, {
    {1, "Key", &EducationSuggestedMove::Key},
    {2, "Move", &EducationSuggestedMove::Move},
    {4, "Relevancy", &EducationSuggestedMove::Relevancy},
    {5, "Message", &EducationSuggestedMove::Message},
    {6, "HighlightBoardIndexes", &EducationSuggestedMove::HighlightBoardIndexes},
    {7, "HighlightRackTiles", &EducationSuggestedMove::HighlightRackTiles, SkipAbsent},
    {8, "FeedbackOrder", &EducationSuggestedMove::FeedbackOrder},
    {9, "TileHighlightType", &EducationSuggestedMove::TileHighlightType},
});

const RecordType EducationMoveAssessmentWarning::record = RecordType::Of<EducationMoveAssessmentWarning>("EducationMoveAssessmentWarning", nullptr, {
    {1, "Key", &EducationMoveAssessmentWarning::Key},
    {2, "Message", &EducationMoveAssessmentWarning::Message},
    {3, "Relevancy", &EducationMoveAssessmentWarning::Relevancy},
    {4, "Parameters", &EducationMoveAssessmentWarning::Parameters},
    {5, "HighlightBoardIndexes", &EducationMoveAssessmentWarning::HighlightBoardIndexes},
    {6, "HighlightRackTiles", &EducationMoveAssessmentWarning::HighlightRackTiles, SkipAbsent},
    {7, "FeedbackOrder", &EducationMoveAssessmentWarning::FeedbackOrder},
    {8, "TileHighlightType", &EducationMoveAssessmentWarning::TileHighlightType},
});

const RecordType EducationMoveAssessmentForAction::record = RecordType::Of<EducationMoveAssessmentForAction>("EducationMoveAssessmentForAction", nullptr, {
    {1, "Assessment", &EducationMoveAssessmentForAction::Assessment},
    {2, "IsPraise", &EducationMoveAssessmentForAction::IsPraise},
    {3, "Warnings", &EducationMoveAssessmentForAction::Warnings},
    {4, "AssessedMove", &EducationMoveAssessmentForAction::AssessedMove},
});

const RecordType EducationMoveAssessor::record = RecordType::Of<EducationMoveAssessor>("EducationMoveAssessor", nullptr, {
    {1, "SuggestedMoveKeysEnabled", &EducationMoveAssessor::SuggestedMoveKeysEnabled, SkipAbsent},
    {3, "SuggestedMoves", &EducationMoveAssessor::SuggestedMoves},
    {4, "SuggestedMoveSettings", &EducationMoveAssessor::SuggestedMoveSettings},
    {5, "PlayerMoveEquityThreshold", &EducationMoveAssessor::PlayerMoveEquityThreshold},
    {6, "WarningsEnabled", &EducationMoveAssessor::WarningsEnabled},
    {7, "WarningsSettings", &EducationMoveAssessor::WarningsSettings},
    {8, "LeaveWarningsEnabled", &EducationMoveAssessor::LeaveWarningsEnabled},
    {9, "EquityDeriveFromRackLeaveRatio", &EducationMoveAssessor::EquityDeriveFromRackLeaveRatio},
    {10, "AssessorsUsingFullDictionary", &EducationMoveAssessor::AssessorsUsingFullDictionary},
    {11, "HighlightSuggestionsInBoard", &EducationMoveAssessor::HighlightSuggestionsInBoard},
    {12, "HighlightTilesInRack", &EducationMoveAssessor::HighlightTilesInRack},
});

const RecordType EducationStatsTracker::record = RecordType::Of<EducationStatsTracker>("EducationStatsTracker", nullptr, {
    {1, "MovesCount", &EducationStatsTracker::MovesCount},
    {2, "TotalMoveScore", &EducationStatsTracker::TotalMoveScore},
    {3, "BingoCount", &EducationStatsTracker::BingoCount},
    {4, "HookCount", &EducationStatsTracker::HookCount},
    {5, "BestMoveScore", &EducationStatsTracker::BestMoveScore},
    {6, "PraisedMoves", &EducationStatsTracker::PraisedMoves},
    {7, "MistakeMoves", &EducationStatsTracker::MistakeMoves},
    {9, "PraisedMoveStreak", &EducationStatsTracker::PraisedMoveStreak},
});

const RecordType EducationStatistics::record = RecordType::Of<EducationStatistics>("EducationStatistics", nullptr, {
    {1, "LocalizedLabelsByKey", &EducationStatistics::LocalizedLabelsByKey},
    {2, "Current", &EducationStatistics::Current},
    {3, "Aggregations", &EducationStatistics::Aggregations, SkipAbsent},
    {4, "VisibleStats", &EducationStatistics::VisibleStats, SkipAbsent},
});

}
