// A finished match as the summary shows it: who won and why, the scores before and after the racks are
// counted, and the best words.
#pragma once
#include "match/core/tile_model.h"
#include "match/summary/api/match_summary_enums.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct LexaroPlayerModel;
struct LexaroProfileModel;

class MatchSummaryPlayerModel : public ModelBase {
public:
    int UserId = 0;
    Ref<LexaroPlayerModel> PlayerModel;
    Ref<LexaroProfileModel> Profile;  // null until it is loaded
    int FinalScore = 0;
    int Score = 0;  // before the racks are counted
    std::vector<Ref<TileModel>> RackTilesRemaining;
    bool IsPlayerEligibleForRematch = true;  // false if the player left before the end
    bool IsWinner = false;

    int RackValue(int tileCount = INT_MAX) const;  // the value of the first `tileCount` tiles
};

struct MatchSummaryWord {
    std::vector<Ref<TileModel>> Tiles;
    int Score = 0;
};

class MatchSummaryGameStatsModel : public ModelBase {
public:
    static constexpr size_t MAX_BEST_WORDS = 4;

    // The first words of the best turn. Empty if no turn was good enough to be mentioned.
    std::vector<MatchSummaryWord> BestWords;
    int BestWordsTotalScore = 0;  // of the whole turn
    Ref<LexaroPlayerModel> BestWordsPlayer;
    std::optional<MatchSummaryWord> LongestWord;  // with the score of its whole turn
    Ref<LexaroPlayerModel> LongestWordPlayer;
    bool IsLongestOfBest = false;  // the longest word belongs to the best turn
};

class MatchSummaryModel : public ModelBase {
public:
    Text GameId;
    std::vector<Ref<MatchSummaryPlayerModel>> PlayerModels;  // the user of this device comes first
    Ref<MatchSummaryGameStatsModel> GameStatsModel = Make<MatchSummaryGameStatsModel>();
    int WinnerUserId = 0;
    int CollectorUserId = 0;  // has played the last tile, and gets the value of the other racks
    MatchSummaryWinStates WinState{};
    bool IsCancelled = false;  // given up so early that the match counts for nobody
    MatchSummaryGameOverReason GameOverReason{};
    MatchSummaryScoreAdjustmentMode ScoreAdjustmentMode{};
    ::Lexaro::GameMode GameMode{};
    Text ChatRoomId;
    Ref<Object> EducationStatsModel;  // of a game against the coach
    bool CanRematch = false;
    Text TournamentId;
    TournamentMatchSummaryResults TournamentMatchResult{};

    bool IsMultiplayer() const { return PlayerModels.size() > 2; }
    bool IsTournament() const { return !TournamentId.Empty(); }
    bool CanShareMatch() const;
    Ref<MatchSummaryPlayerModel> GetPlayerModel(int userId) const;  // or null
    int LargestRackSize() const;

    // The player's score once the tiles of all racks have been counted up to this index.
    int GetPlayerScoreAtTileIndex(const MatchSummaryPlayerModel& player, int tileIndex) const;
    void ComputeScoresBeforeRacks();  // computes each player's Score from the FinalScore

    TournamentMatchSummaryResults GetTournamentFinishState() const;
    void SetTournamentMatchState(TournamentMatchSummaryResults result);

private:
    int ScoreAdjustment(const MatchSummaryPlayerModel& player, int tileCount) const;
};

}
