// Reads a player's statistics with functions instead of keys. Those that were never counted are 0 or null.
#pragma once
#include "social/api/records/profile.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro {

class ProfileStats {
public:
    explicit ProfileStats(const ProfileStatsDTO& dto) : _dto(dto) {}

    int TryGetUserStat(const Text& key) const { return _dto.UserStats.Get(key); }
    Ref<StatWordPlay> TryGetWordStatPlay(const Text& key) const { return _dto.WordStats.Get(key); }

    int CompleteChallenges() const { return TryGetUserStat("Challenges.Completed"); }
    int CompleteAchievements() const { return TryGetUserStat("DailyAchievementsCompleted"); }

    int GameHighestScore() const { return Classic("HighScore"); }
    int GameAverageScore() const { return Classic("AverageScore"); }
    int GamesPlayed() const { return Classic("GamesPlayed"); }
    int GamesCompleted() const { return Classic("GamesCompleted"); }
    int GameWins() const { return Classic("Wins"); }
    int GameLoss() const { return Classic("Losses") + Classic("Resigns"); }
    int GameTies() const { return Classic("Ties"); }
    int GameWinStreak() const { return Classic("WinStreak"); }
    int WordAverageScore() const { return Classic("Words.AverageScore"); }
    int WordTotalScore() const { return Classic("Words.TotalScore"); }
    int TurnsTaken() const { return Classic("TurnBased.TurnsTaken"); }

    int SquaresDoubleLetter() const { return TryGetUserStat("PremiumTiles.TileMultiplier.2"); }
    int SquaresTrippleLetter() const { return TryGetUserStat("PremiumTiles.TileMultiplier.3"); }
    int SquaresDoubleWord() const { return TryGetUserStat("PremiumTiles.WordMultiplier.2"); }
    int SquaresTrippleWord() const { return TryGetUserStat("PremiumTiles.WordMultiplier.3"); }

    int WordScore25() const { return TryGetUserStat("Words.ScoreBuckets.TwentyFive"); }
    int WordScore30() const { return TryGetUserStat("Words.ScoreBuckets.Thirty"); }
    int WordScore40() const { return TryGetUserStat("Words.ScoreBuckets.Forty"); }
    int WordScore50() const { return TryGetUserStat("Words.ScoreBuckets.Fifty"); }
    int WordScore75() const { return TryGetUserStat("Words.ScoreBuckets.SeventyFive"); }
    int WordScore100() const { return TryGetUserStat("Words.ScoreBuckets.Hundred"); }

    int DailyPuzzleMastered() const { return Puzzle("Wins"); }
    int DailyPuzzlePieces() const { return Puzzle("TotalStarsEarned"); }
    int DailyPuzzleStreak() const { return Puzzle("WinStreak"); }

    Ref<StatWordPlay> WordLongest() const { return TryGetWordStatPlay("LongestWord"); }
    Ref<StatWordPlay> WordModernLongest() const { return TryGetWordStatPlay("LongestWordModern"); }
    Ref<StatWordPlay> WordExpressLongest() const { return TryGetWordStatPlay("LongestWordExpress"); }
    Ref<StatWordPlay> WordHighest() const { return TryGetWordStatPlay("HighestScoringWord"); }
    Ref<StatWordPlay> WordLastBingo() const { return TryGetWordStatPlay("LastBingoWord"); }
    Ref<StatWordPlay> WordLastBingoModern() const { return TryGetWordStatPlay("LastBingoModernWord"); }
    Ref<StatWordPlay> WordLastBingoExpress() const { return TryGetWordStatPlay("LastBingoExpressWord"); }

private:
    int Classic(const Text& root) const {
        return TryGetUserStat(LexaroStats::GetQualifiedLexaroPvPStat(root));
    }
    int Puzzle(const Text& root) const {
        return TryGetUserStat(LexaroStats::GetQualifiedDailyPuzzleStat(root));
    }

    const ProfileStatsDTO& _dto;
};

}
