// The methods of the records in which a coach's feedback and statistics are kept.
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/api/records/coaching_settings.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

// Looks only at the first setting with this key and matches moves by key alone. If the setting is
// missing or holds no such configuration, no suggestion is a warning.
bool EducationMoveAssessor::IsMoveForWarning(const EducationSuggestedMove& move) const {
    auto setting = std::ranges::find(
        WarningsSettings, Text("suggested-moves-as-warnings"), [](auto& setting) { return setting->Key; });
    auto advice = setting == WarningsSettings.end()
        ? nullptr
        : (*setting)->Value.As<SuggestedMovesAsWarningsAssessorConfiguration>();
    return advice && std::ranges::any_of(advice->SuggestedMoveConfiguration, [&](auto& entry) {
        return entry->Key == move.Key;
    });
}

// Takes the first suitable suggestion without comparing equities, so the list must begin with the
// best move. Returns null if the list is empty or holds only warnings.
Ref<EducationSuggestedMove> EducationMoveAssessor::BestSuggestedMove() const {
    auto bestSuggestion =
        std::ranges::find_if(SuggestedMoves, [&](auto& move) { return !IsMoveForWarning(*move); });
    return bestSuggestion == SuggestedMoves.end() ? nullptr : *bestSuggestion;
}

// The order of the squares doesn't matter: {4, 5} matches {5, 4}. The size check rejects {4, 4,
// 5}.
bool EducationMoveAssessmentWarning::HasKeyAndBoardIndexes(
    const Text& key, std::span<const int> indexes) const {
    return Key == key && HighlightBoardIndexes.size() == indexes.size() &&
        std::ranges::all_of(
            HighlightBoardIndexes, [&](int index) { return std::ranges::count(indexes, index) > 0; });
}

std::vector<EducationMoveAssessmentForAction::Item> EducationMoveAssessmentForAction::Feedback() const {
    std::vector<Item> items;
    auto addItem = [&](auto& f) {
        items.push_back({f.Key, f.Message, f.HighlightBoardIndexes, f.HighlightRackTiles, f.FeedbackOrder,
            f.TileHighlightType});
    };
    if (Assessment) addItem(*Assessment);
    for (auto& warning : Warnings) addItem(*warning);
    // The sort is stable, so the assessment stays ahead of warnings with the same order, and those
    // keep their own sequence.
    std::ranges::stable_sort(items, {}, &Item::FeedbackOrder);
    return items;
}

// ---- Counters ----

void EducationStatsTracker::Register(const EducationMoveDto& move, bool isPraise) {
    auto hasFeature = [&](EducationMoveFeatures feature) { return (int(move.Features) & int(feature)) != 0; };
    ++MovesCount;
    TotalMoveScore += move.Score;
    BingoCount += hasFeature(EducationMoveFeatures::Bingo);
    HookCount += hasFeature(EducationMoveFeatures::Hook);
    BestMoveScore = std::max(BestMoveScore, move.Score);
    if (isPraise) {
        ++PraisedMoves;
    } else {
        ++MistakeMoves;
    }
    // This is the current streak, not the longest: one mistake sets it back to 0.
    PraisedMoveStreak = isPraise ? PraisedMoveStreak + 1 : 0;
}

std::vector<Ref<EducationAggregatedStat>> EducationStatsTracker::Aggregate() const {
    std::vector<Ref<EducationAggregatedStat>> stats;
    // Whole-number division drops the remainder: 31 points in 3 moves give 10. Before the first
    // move the average is 0.
    const int averageMoveScore = MovesCount ? TotalMoveScore / MovesCount : 0;
    // The tests read these by position, so the sequence matters.
    for (auto [key, value] : {
             std::pair("average-move-score", averageMoveScore),
             {"best-move-score", BestMoveScore},
             {"hook-count", HookCount},
             {"bingo-count", BingoCount},
             {"praise-count", PraisedMoves},
             {"mistake-count", MistakeMoves},
             {"praise-streak", PraisedMoveStreak},
         }) {
        auto stat = stats.emplace_back(Make<EducationAggregatedStat>());
        stat->Key = key;
        stat->Value = value;
    }
    return stats;
}

}
