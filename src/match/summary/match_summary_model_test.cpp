#include "match/summary/match_summary_model.h"

#include <gtest/gtest.h>

using namespace Lexaro;

// The summary of a match in which the first player has played the last tile. Each player has a final score,
// and the values of the tiles that were left on the rack.
static Ref<MatchSummaryModel> Summary(
    MatchSummaryScoreAdjustmentMode mode, std::vector<std::pair<int, std::vector<int>>> players) {
    auto summary = Make<MatchSummaryModel>();
    summary->ScoreAdjustmentMode = mode;
    summary->CollectorUserId = 1;
    for (auto& [score, rack] : players) {
        auto player = summary->PlayerModels.emplace_back(Make<MatchSummaryPlayerModel>());
        player->UserId = int(summary->PlayerModels.size());
        player->FinalScore = score;
        for (int value : rack) {
            player->RackTilesRemaining.push_back(
                Make<TileModel>("a", value, GameLocale::English_US, false, 1, TileLayer::CUSTOM));
        }
    }
    summary->ComputeScoresBeforeRacks();
    return summary;
}

// The scores that the summary shows for a player: before it counts the tiles, then after each tile.
static std::vector<int> ShownScores(const MatchSummaryModel& summary, int player) {
    std::vector<int> scores;
    for (int tile = -1; tile < 4; ++tile) {
        scores.push_back(summary.GetPlayerScoreAtTileIndex(*summary.PlayerModels[player], tile));
    }
    return scores;
}

TEST(MatchSummaryModel, ScoresChangeTileByTileToTheFinalScore) {
    using enum MatchSummaryScoreAdjustmentMode;
    EXPECT_EQ(ShownScores(*Summary(SUBTRACT_SELF_RACK, {{300, {1, 4, 2}}, {200, {8}}}), 0),
        (std::vector{307, 306, 302, 300, 300}));
    auto wentOut = Summary(WINNER_GET_ALL_RACKS, {{250, {}}, {200, {3, 1}}, {100, {5}}});
    EXPECT_EQ(ShownScores(*wentOut, 0), (std::vector{241, 249, 250, 250, 250}));
    EXPECT_EQ(ShownScores(*wentOut, 1), (std::vector{204, 201, 200, 200, 200}));
    EXPECT_EQ(ShownScores(*Summary(NONE, {{30, {1, 4}}}), 0), std::vector(5, 30));
}

TEST(MatchSummaryModel, EqualScoresAreATournamentDrawUnlessAllPassed) {
    using enum MatchSummaryScoreAdjustmentMode;
    auto summary = Summary(NONE, {{300, {}}, {300, {}}});
    summary->TournamentMatchResult = TournamentMatchSummaryResults::WIN_ROUND;
    summary->GameOverReason = MatchSummaryGameOverReason::YOU_PLAYED_LAST_TILE;

    EXPECT_EQ(summary->GetTournamentFinishState(), TournamentMatchSummaryResults::DRAW);
    summary->GameOverReason = MatchSummaryGameOverReason::PASSED_TWICE;
    EXPECT_EQ(summary->GetTournamentFinishState(), TournamentMatchSummaryResults::WIN_ROUND);
}
