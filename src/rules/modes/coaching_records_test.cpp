/*
 * Checks the records of the coach's feedback on their own, without a game: which suggestion counts
 * as the best, in which order feedback is shown, and how moves are summed up. The tests fill the
 * records by hand and ask them for the result.
 */
#include <gmock/gmock.h>

#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/api/records/coaching_settings.h"

using namespace Lexaro;
using testing::ElementsAre;

TEST(CoachingRecords, TheBestSuggestionIsNotAWarning) {
    auto suggestionWith = [](const char* key) {
        auto suggestion = Make<EducationSuggestedMove>();
        suggestion->Key = key;
        return suggestion;
    };
    EducationMoveAssessor assessor;
    assessor.SuggestedMoves = {suggestionWith("keeps-s"), suggestionWith("best")};

    // Without a setting, the first suggestion wins whatever its key.
    EXPECT_EQ(assessor.BestSuggestedMove()->Key, "keeps-s");

    auto setting = Make<SuggestedMovesAsWarningsAssessorConfiguration>();
    setting->SuggestedMoveConfiguration = {Make<SuggestedMovesAsWarningsConfiguration>()};
    setting->SuggestedMoveConfiguration[0]->Key = "keeps-s";
    assessor.WarningsSettings = {Make<EducationMoveWarningsSetting>()};
    assessor.WarningsSettings[0]->Key = "suggested-moves-as-warnings";
    assessor.WarningsSettings[0]->Value = setting;

    // Now that the setting names "keeps-s", the search moves on to the next one.
    EXPECT_EQ(assessor.BestSuggestedMove()->Key, "best");

    // Only the suggestion meant as a warning remains.
    assessor.SuggestedMoves.pop_back();
    EXPECT_FALSE(assessor.BestSuggestedMove());
}

TEST(CoachingRecords, FeedbackIsSortedByItsOrder) {
    EducationMoveAssessmentForAction assessment;
    assessment.Assessment = Make<EducationSuggestedMove>();
    assessment.Assessment->FeedbackOrder = 0;
    // These lie on both sides of the assessment's 0 and out of order, so an unsorted list would
    // fail.
    for (int order : {12, -5}) {
        auto warning = assessment.Warnings.emplace_back(Make<EducationMoveAssessmentWarning>());
        warning->FeedbackOrder = order;
        warning->HighlightBoardIndexes = {4, 5};
    }

    std::vector<int> orders;
    for (auto& item : assessment.Feedback()) orders.push_back(item.FeedbackOrder);
    EXPECT_THAT(orders, ElementsAre(-5, 0, 12));

    // No key was set, so the null key matches.
    EXPECT_TRUE(assessment.Warnings[0]->HasKeyAndBoardIndexes(nullptr, std::vector{5, 4}));
    EXPECT_FALSE(assessment.Warnings[0]->HasKeyAndBoardIndexes(nullptr, std::vector{4, 4, 5}));
    EXPECT_FALSE(assessment.Warnings[0]->HasKeyAndBoardIndexes("x", std::vector{4, 5}));
}

TEST(CoachingRecords, StatisticsSumUpTheMoves) {
    EducationStatsTracker tracker;
    // Before the first move the average must not divide by zero.
    EXPECT_EQ(tracker.Aggregate()[0]->Value, 0);
    // The score, the features (2 is Bingo, 8 is Hook), and whether the coach has praised the move.
    const std::tuple<int, int, bool> moves[] = {{10, 0, true}, {0, 0, false}, {21, 2 + 8, true}};
    for (auto [score, features, isPraise] : moves) {
        EducationMoveDto move;
        move.Score = score;
        move.Features = EducationMoveFeatures(features);
        tracker.Register(move, isPraise);
    }

    std::vector<int> values;
    for (auto& stat : tracker.Aggregate()) values.push_back(stat->Value);
    // The average is (10 + 0 + 21) / 3 = 10, rounded down. The streak is 1 because the second move
    // broke it.
    EXPECT_THAT(values, ElementsAre(10, 21, 1, 1, 2, 1, 1));
}
