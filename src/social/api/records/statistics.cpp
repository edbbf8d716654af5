/*
 * Gives the statistics records their field numbers and computes scores and notable words from the
 * letters laid. Scores build up in steps: letters make up a word's score, and words make up the
 * score of a play. The choice of the highest word and the root word uses the same word score, so a
 * change to StatWord::Score affects them too.
 */
#include "social/api/records/statistics.h"

#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board_layout.h"
#include "social/api/enums/statistics.h"

namespace Lexaro {

RECORD(StatWordLetter, Letter = 1, Modifier = 2, Score = 3, LetterSource = 4);
RECORD(StatWord, Letters = 1, IsBingoWord = 2);
RECORD(StatWordPlay, PlayedWords = 1);
// The numbers have gaps, such as 17, 18 and 38 to 41, so a field's number can't be told from its
// position.
RECORD(HeadToHeadStatsDto, OpponentId = 1, Wins = 2, Ties = 3, Losses = 4, HighestScore = 5, AvgScore = 6, AvgMoveScore = 7,
    OpponentHighestScore = 8, OpponentAvgScore = 9, OpponentAvgMoveScore = 10, LongestWinStreak = 11, CurrentWinStreak = 12,
    LongestLosingStreak = 13, CurrentLosingStreak = 14, TotalMovesMade = 15, GamesPlayed = 16, GamesCompleted = 19,
    LastGameStatus = 22, RecentGameScores = 23, RecentTurnScores = 24, WinsGrouped = 25, TiesGrouped = 26, LossesGrouped = 27,
    HighestScoreGrouped = 28, AvgScoreGrouped = 29, AvgMoveScoreGrouped = 30, OpponentHighestScoreGrouped = 31,
    OpponentAvgScoreGrouped = 32, OpponentAvgMoveScoreGrouped = 33, LongestWinStreakGrouped = 34, CurrentWinStreakGrouped = 35,
    LongestLosingStreakGrouped = 36, CurrentLosingStreakGrouped = 37, TotalScore = 42, OpponentTotalScore = 43,
    MyLastBingoWord = 44, OpponentLastBingoWord = 45, OpponentLastBingoWordGrouped = 46, MyLastBingoWordGrouped = 47);
RECORD(EloStats, Elo = 1, PercentileFriends = 2, PercentileGlobal = 3);
RECORD(SubscriberStats, Lexaro = 1, Duels = 2, TwoLetterWordsPlayedPercent = 3, ThreeLetterWordsPlayedPercent = 4,
    EasyExercisesCompleted = 5, MediumExercisesCompleted = 6, HardExercisesCompleted = 7);

Text StatWord::Word() const {
    std::string word;
    for (auto& letter : Letters) word += letter->Letter;
    return word;
}

int StatWord::LettersPlayed() const {
    return int(std::ranges::count(Letters, StatWordLetterSource::PLAYED, [](auto& letter) { return letter->LetterSource; }));
}

// 2 or 3 if the square has one of these modifiers, otherwise 1.
static int FactorOf(TileModifier modifier, TileModifier twice, TileModifier thrice) {
    if (modifier == thrice) return 3;
    return modifier == twice ? 2 : 1;
}

// Letter modifiers apply before word modifiers, and several word modifiers multiply. Scores 1 on
// DOUBLE_WORD and 3 on DOUBLE_LETTER give (1 + 6) * 2 = 14, and two DOUBLE_WORD squares give a
// factor of 4.
int StatWord::Score() const {
    using enum TileModifier;
    int sum = 0, factor = 1;
    for (auto& letter : Letters) {
        sum += letter->Score * FactorOf(letter->Modifier, DOUBLE_LETTER, TRIPLE_LETTER);
        factor *= FactorOf(letter->Modifier, DOUBLE_WORD, TRIPLE_WORD);
    }
    return sum * factor;
}

bool StatWordPlay::IsBingo() const { return std::ranges::any_of(PlayedWords, [](auto& word) { return word->IsBingoWord; }); }

int StatWordPlay::Score() const {
    // The bonus is added once per play, even if several words are marked as bingo, and no word
    // modifier multiplies it.
    int sum = IsBingo() ? BoardLayout::BINGO_SCORE : 0;
    for (auto& word : PlayedWords) sum += word->Score();
    return sum;
}

static Ref<StatWord> BestWord(const std::vector<Ref<StatWord>>& words, auto measure) {
    // Without the check for an empty list, this would dereference the end iterator.
    return words.empty() ? nullptr : *std::ranges::max_element(words, {}, measure);
}

Ref<StatWord> StatWordPlay::LongestWord() const { return BestWord(PlayedWords, [](auto& word) { return word->Letters.size(); }); }
Ref<StatWord> StatWordPlay::HighestWord() const { return BestWord(PlayedWords, [](auto& word) { return word->Score(); }); }
Ref<StatWord> StatWordPlay::RootWord() const {
    // Pairs compare their first part first, so a word with 3 laid letters and 10 points beats one
    // with 2 laid letters and 30 points.
    return BestWord(PlayedWords, [](auto& word) { return std::pair(word->LettersPlayed(), word->Score()); });
}

}
