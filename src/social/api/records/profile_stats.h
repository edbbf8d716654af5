// Reads a player's statistics with functions instead of keys. Those that were never counted are 0 or null.
#pragma once
#include "social/api/records/profile.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro {

// A thin view of a ProfileStatsDTO. Nothing is stored in between: each call looks up its key
// again, so later changes to the DTO show at once. Word statistics come back as a Ref that can be
// null, so check it before use.
class ProfileStats {
public:
    // Keeps a reference, not a copy. The DTO has to live longer than this object, so don't pass a
    // temporary one.
    explicit ProfileStats(const ProfileStatsDTO& dto) : _dto(dto) {}

    int TryGetUserStat(const Text& key) const { return _dto.UserStats.Get(key); }
    Ref<StatWordPlay> TryGetWordStatPlay(const Text& key) const { return _dto.WordStats.Get(key); }

    // These two keys are complete as they stand. They go straight to the map, without the
    // qualifying step that ClassicStat and PuzzleStat add.
    int CompleteChallenges() const { return TryGetUserStat("Challenges.Completed"); }
    int CompleteAchievements() const { return TryGetUserStat("DailyAchievementsCompleted"); }

    int GameHighestScore() const { return ClassicStat("HighScore"); }
    int GameAverageScore() const { return ClassicStat("AverageScore"); }
    int GamesPlayed() const { return ClassicStat("GamesPlayed"); }
    int GamesCompleted() const { return ClassicStat("GamesCompleted"); }
    int GameWins() const { return ClassicStat("Wins"); }
    // A resigned game is counted under a key of its own, so both are added: 7 losses and 2 resigns
    // give 9. Reading "Losses" alone would leave out the resigns.
    int GameLoss() const { return ClassicStat("Losses") + ClassicStat("Resigns"); }
    int GameTies() const { return ClassicStat("Ties"); }
    int GameWinStreak() const { return ClassicStat("WinStreak"); }
    int WordAverageScore() const { return ClassicStat("Words.AverageScore"); }
    int WordTotalScore() const { return ClassicStat("Words.TotalScore"); }
    int TurnsTaken() const { return ClassicStat("TurnBased.TurnsTaken"); }

    // The number at the end of these keys is the multiplier, 2 for double and 3 for triple.
    int SquaresDoubleLetter() const { return TryGetUserStat("PremiumTiles.TileMultiplier.2"); }
    int SquaresTrippleLetter() const { return TryGetUserStat("PremiumTiles.TileMultiplier.3"); }
    int SquaresDoubleWord() const { return TryGetUserStat("PremiumTiles.WordMultiplier.2"); }
    int SquaresTrippleWord() const { return TryGetUserStat("PremiumTiles.WordMultiplier.3"); }

    // Each function reads one bucket as it was counted, and adds nothing from the higher ones.
    int WordScore25() const { return TryGetUserStat("Words.ScoreBuckets.TwentyFive"); }
    int WordScore30() const { return TryGetUserStat("Words.ScoreBuckets.Thirty"); }
    int WordScore40() const { return TryGetUserStat("Words.ScoreBuckets.Forty"); }
    int WordScore50() const { return TryGetUserStat("Words.ScoreBuckets.Fifty"); }
    int WordScore75() const { return TryGetUserStat("Words.ScoreBuckets.SeventyFive"); }
    int WordScore100() const { return TryGetUserStat("Words.ScoreBuckets.Hundred"); }

    int DailyPuzzleMastered() const { return PuzzleStat("Wins"); }
    int DailyPuzzlePieces() const { return PuzzleStat("TotalStarsEarned"); }
    int DailyPuzzleStreak() const { return PuzzleStat("WinStreak"); }

    Ref<StatWordPlay> WordLongest() const { return TryGetWordStatPlay("LongestWord"); }
    Ref<StatWordPlay> WordModernLongest() const { return TryGetWordStatPlay("LongestWordModern"); }
    Ref<StatWordPlay> WordExpressLongest() const { return TryGetWordStatPlay("LongestWordExpress"); }
    Ref<StatWordPlay> WordHighest() const { return TryGetWordStatPlay("HighestScoringWord"); }
    Ref<StatWordPlay> WordLastBingo() const { return TryGetWordStatPlay("LastBingoWord"); }
    // The mode stands before "Word" in the keys of the last bingo, but at the end in those of the
    // longest word, as in "LongestWordModern". The keys can't be built by one common rule.
    Ref<StatWordPlay> WordLastBingoModern() const { return TryGetWordStatPlay("LastBingoModernWord"); }
    Ref<StatWordPlay> WordLastBingoExpress() const { return TryGetWordStatPlay("LastBingoExpressWord"); }

private:
    // Takes the short name, such as "Wins", and lets LexaroStats build the full key. Passing a key
    // that is already qualified would qualify it twice.
    int ClassicStat(const Text& name) const {
        return TryGetUserStat(LexaroStats::GetQualifiedLexaroPvPStat(name));
    }
    // The same short name can be used here and in ClassicStat: "Wins" and "WinStreak" are read
    // through both, each with its own qualifying function.
    int PuzzleStat(const Text& name) const {
        return TryGetUserStat(LexaroStats::GetQualifiedDailyPuzzleStat(name));
    }

    const ProfileStatsDTO& _dto;
};

}
