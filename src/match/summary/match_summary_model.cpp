/*
 * Works out the scores that the summary shows while the racks are counted tile by tile, and
 * settles whether a tournament match was a draw. ComputeScoresBeforeRacks takes the full
 * adjustment off FinalScore to get Score, and GetPlayerScoreAtTileIndex adds it back in parts, so
 * the last tile lands on FinalScore. The racks, final scores, ScoreAdjustmentMode and
 * CollectorUserId must be set before that.
 */
#include "match/summary/match_summary_model.h"

namespace Lexaro {

int MatchSummaryPlayerModel::RackValue(int tileCount) const {
    int value = 0;
    // std::views::take must not get a negative count. It stops by itself at the end of a shorter
    // rack.
    for (auto& tile : RackTilesRemaining | std::views::take(std::max(tileCount, 0))) value += tile->Score;
    return value;
}

bool MatchSummaryModel::CanShareMatch() const {
    return std::ranges::all_of(PlayerModels, [](auto& player) { return player->FinalScore > 0; });
}

Ref<MatchSummaryPlayerModel> MatchSummaryModel::GetPlayerModel(int userId) const {
    auto found = std::ranges::find_if(PlayerModels, [&](auto& player) { return player->UserId == userId; });
    return found == PlayerModels.end() ? nullptr : *found;
}

int MatchSummaryModel::LargestRackSize() const {
    size_t largest = 0;
    for (auto& player : PlayerModels) largest = std::max(largest, player->RackTilesRemaining.size());
    return int(largest);
}

// How the first `tileCount` tiles of every rack change the player's score.
int MatchSummaryModel::ScoreAdjustment(const MatchSummaryPlayerModel& player, int tileCount) const {
    using enum MatchSummaryScoreAdjustmentMode;
    if (ScoreAdjustmentMode == NONE) return 0;
    if (ScoreAdjustmentMode == SUBTRACT_SELF_RACK || player.UserId != CollectorUserId) {
        return -player.RackValue(tileCount);
    }
    int collectedPoints = 0;
    // With racks of {}, {3, 1} and {5}, the collector gains 3 + 5 = 8 after one tile and 9 after
    // two.
    for (auto& other : PlayerModels) collectedPoints += other->RackValue(tileCount);
    return collectedPoints;
}

int MatchSummaryModel::GetPlayerScoreAtTileIndex(const MatchSummaryPlayerModel& player, int tileIndex) const {
    // An index of -1 means that no tile has been counted.
    return player.Score + ScoreAdjustment(player, tileIndex + 1);
}

void MatchSummaryModel::ComputeScoresBeforeRacks() {
    for (auto& player : PlayerModels) {
        player->Score = player->FinalScore - ScoreAdjustment(*player, LargestRackSize());
    }
}

TournamentMatchSummaryResults MatchSummaryModel::GetTournamentFinishState() const {
    using enum MatchSummaryGameOverReason;
    const bool areScoresEqual = std::ranges::all_of(
        PlayerModels, [&](auto& player) { return player->FinalScore == PlayerModels[0]->FinalScore; });
    const bool wasPlayedOut = GameOverReason == GAME_OVER || GameOverReason == OPPONENT_PLAYED_LAST_TILE ||
        GameOverReason == YOU_PLAYED_LAST_TILE || GameOverReason == NO_VALID_MOVES;
    // Equal scores after any other ending, such as PASSED_TWICE, keep the stored result.
    return areScoresEqual && wasPlayedOut ? TournamentMatchSummaryResults::DRAW : TournamentMatchResult;
}

void MatchSummaryModel::SetTournamentMatchState(TournamentMatchSummaryResults result) {
    TournamentMatchResult = result;
    RaiseChange();
}

}
