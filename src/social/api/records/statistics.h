// Records about the words that a player has laid, and about all games against one opponent.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/statistics.h"

namespace Lexaro {

struct StatWordLetter : Record {
    Text Letter;
    TileModifier Modifier{};
    int Score = 0;
    StatWordLetterSource LetterSource{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StatWord : Record {
    std::vector<Ref<StatWordLetter>> Letters;
    bool IsBingoWord = false;

    Text Word() const;
    int LettersPlayed() const;  // those that were laid in this turn
    int Score() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StatWordPlay : Record {
    std::vector<Ref<StatWord>> PlayedWords;

    bool IsBingo() const;
    int Score() const;  // with the bonus for laying all seven tiles
    // These return null if there are no words, and the first one of several that are equally good.
    Ref<StatWord> LongestWord() const;
    Ref<StatWord> HighestWord() const;
    // The word with the most letters laid in this turn. Of equal ones, it is the one with the highest score.
    Ref<StatWord> RootWord() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HeadToHeadStatsDto : Record {
    int OpponentId = 0;
    int Wins = 0;
    int Ties = 0;
    int Losses = 0;
    int HighestScore = 0;
    int AvgScore = 0;
    int AvgMoveScore = 0;
    int OpponentHighestScore = 0;
    int OpponentAvgScore = 0;
    int OpponentAvgMoveScore = 0;
    int LongestWinStreak = 0;
    int CurrentWinStreak = 0;
    int LongestLosingStreak = 0;
    int CurrentLosingStreak = 0;
    int TotalMovesMade = 0;
    int GamesPlayed = 0;
    int GamesCompleted = 0;
    std::optional<GameStatus> LastGameStatus;
    OrderedMap<Text, std::vector<int>> RecentGameScores;
    OrderedMap<Text, std::vector<int>> RecentTurnScores;
    OrderedMap<Text, int> WinsGrouped;
    OrderedMap<Text, int> TiesGrouped;
    OrderedMap<Text, int> LossesGrouped;
    OrderedMap<Text, int> HighestScoreGrouped;
    OrderedMap<Text, int> AvgScoreGrouped;
    OrderedMap<Text, int> AvgMoveScoreGrouped;
    OrderedMap<Text, int> OpponentHighestScoreGrouped;
    OrderedMap<Text, int> OpponentAvgScoreGrouped;
    OrderedMap<Text, int> OpponentAvgMoveScoreGrouped;
    OrderedMap<Text, int> LongestWinStreakGrouped;
    OrderedMap<Text, int> CurrentWinStreakGrouped;
    OrderedMap<Text, int> LongestLosingStreakGrouped;
    OrderedMap<Text, int> CurrentLosingStreakGrouped;
    int TotalScore = 0;
    int OpponentTotalScore = 0;
    Ref<StatWordPlay> MyLastBingoWord;
    Ref<StatWordPlay> OpponentLastBingoWord;
    OrderedMap<Text, Ref<StatWordPlay>> OpponentLastBingoWordGrouped;
    OrderedMap<Text, Ref<StatWordPlay>> MyLastBingoWordGrouped;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EloStats : Record {
    int Elo = 0;
    std::optional<int> PercentileFriends;
    int PercentileGlobal = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SubscriberStats : Record {
    OrderedMap<GameLocale, Ref<EloStats>> Lexaro;
    OrderedMap<GameLocale, Ref<EloStats>> Duels;
    OrderedMap<GameLocale, float> TwoLetterWordsPlayedPercent;
    OrderedMap<GameLocale, float> ThreeLetterWordsPlayedPercent;
    int EasyExercisesCompleted = 0;
    int MediumExercisesCompleted = 0;
    int HardExercisesCompleted = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
