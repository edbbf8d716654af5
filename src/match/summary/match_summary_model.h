// A finished match: who won and why, the scores before the racks were counted, and its finest words.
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
    Ref<LexaroProfileModel> Profile;  // null until it has come
    int FinalScore = 0;
    int Score = 0;  // before the racks are counted
    std::vector<Ref<TileModel>> RackTilesRemaining;
    bool IsPlayerEligibleForRematch = true;  // has stayed to the end
    bool IsWinner = false;

    int RackValue(int tiles = INT_MAX) const;  // of its first so many
};

struct MatchSummaryWord {
    std::vector<Ref<TileModel>> Tiles;
    int Score = 0;
};

class MatchSummaryGameStatsModel : public ModelBase {
public:
    static constexpr size_t MAX_BEST_WORDS = 4;

    // the first ones of the best turn; none when no turn was worth telling
    std::vector<MatchSummaryWord> BestWords;
    int BestWordsTotalScore = 0;              // of the whole turn
    Ref<LexaroPlayerModel> BestWordsPlayer;
    std::optional<MatchSummaryWord> LongestWord;  // with the score of its whole turn
    Ref<LexaroPlayerModel> LongestWordPlayer;
    bool IsLongestOfBest = false;  // it is of the best turn
};

class MatchSummaryModel : public ModelBase {
public:
    Text GameId;
    std::vector<Ref<MatchSummaryPlayerModel>> PlayerModels;  // the player first
    Ref<MatchSummaryGameStatsModel> GameStatsModel = Make<MatchSummaryGameStatsModel>();
    int WinnerUserId = 0;
    int CollectorUserId = 0;  // who played the last tile, and so gets what the others have left
    MatchSummaryWinStates WinState{};
    bool IsCancelled = false;  // given up so early that it counts for nobody, whoever would have won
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
    int LargestRack() const;

    // Once the tiles of all racks are counted up to that one.
    int GetPlayerScoreAtTileIndex(const MatchSummaryPlayerModel& player, int tileIndex) const;
    void UnwindScores();  // from FinalScore back to Score

    TournamentMatchSummaryResults GetTournamentFinishState() const;
    void SetTournamentMatchState(TournamentMatchSummaryResults result);

private:
    int Adjustment(const MatchSummaryPlayerModel& player, int tiles) const;
};

}
