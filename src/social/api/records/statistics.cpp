#include "social/api/records/statistics.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/statistics.h"

namespace Lexaro {

const RecordType StatWordLetter::record = RecordType::Of<StatWordLetter>("StatWordLetter", nullptr, {
    {1, "Letter", &StatWordLetter::Letter},
    {2, "Modifier", &StatWordLetter::Modifier},
    {3, "Score", &StatWordLetter::Score},
    {4, "LetterSource", &StatWordLetter::LetterSource},
});

const RecordType StatWord::record = RecordType::Of<StatWord>("StatWord", nullptr, {
    {1, "Letters", &StatWord::Letters},
    {2, "IsBingoWord", &StatWord::IsBingoWord},
});

const RecordType StatWordPlay::record = RecordType::Of<StatWordPlay>("StatWordPlay", nullptr, {
    {1, "PlayedWords", &StatWordPlay::PlayedWords},
});

const RecordType HeadToHeadStatsDto::record = RecordType::Of<HeadToHeadStatsDto>("HeadToHeadStatsDto", nullptr, {
    {1, "OpponentId", &HeadToHeadStatsDto::OpponentId},
    {2, "Wins", &HeadToHeadStatsDto::Wins},
    {3, "Ties", &HeadToHeadStatsDto::Ties},
    {4, "Losses", &HeadToHeadStatsDto::Losses},
    {5, "HighestScore", &HeadToHeadStatsDto::HighestScore},
    {6, "AvgScore", &HeadToHeadStatsDto::AvgScore},
    {7, "AvgMoveScore", &HeadToHeadStatsDto::AvgMoveScore},
    {8, "OpponentHighestScore", &HeadToHeadStatsDto::OpponentHighestScore},
    {9, "OpponentAvgScore", &HeadToHeadStatsDto::OpponentAvgScore},
    {10, "OpponentAvgMoveScore", &HeadToHeadStatsDto::OpponentAvgMoveScore},
    {11, "LongestWinStreak", &HeadToHeadStatsDto::LongestWinStreak},
    {12, "CurrentWinStreak", &HeadToHeadStatsDto::CurrentWinStreak},
    {13, "LongestLosingStreak", &HeadToHeadStatsDto::LongestLosingStreak},
    {14, "CurrentLosingStreak", &HeadToHeadStatsDto::CurrentLosingStreak},
    {15, "TotalMovesMade", &HeadToHeadStatsDto::TotalMovesMade},
    {16, "GamesPlayed", &HeadToHeadStatsDto::GamesPlayed},
    {19, "GamesCompleted", &HeadToHeadStatsDto::GamesCompleted},
    {22, "LastGameStatus", &HeadToHeadStatsDto::LastGameStatus},
    {23, "RecentGameScores", &HeadToHeadStatsDto::RecentGameScores},
    {24, "RecentTurnScores", &HeadToHeadStatsDto::RecentTurnScores},
    {25, "WinsGrouped", &HeadToHeadStatsDto::WinsGrouped},
    {26, "TiesGrouped", &HeadToHeadStatsDto::TiesGrouped},
    {27, "LossesGrouped", &HeadToHeadStatsDto::LossesGrouped},
    {28, "HighestScoreGrouped", &HeadToHeadStatsDto::HighestScoreGrouped},
    {29, "AvgScoreGrouped", &HeadToHeadStatsDto::AvgScoreGrouped},
    {30, "AvgMoveScoreGrouped", &HeadToHeadStatsDto::AvgMoveScoreGrouped},
    {31, "OpponentHighestScoreGrouped", &HeadToHeadStatsDto::OpponentHighestScoreGrouped},
    {32, "OpponentAvgScoreGrouped", &HeadToHeadStatsDto::OpponentAvgScoreGrouped},
    {33, "OpponentAvgMoveScoreGrouped", &HeadToHeadStatsDto::OpponentAvgMoveScoreGrouped},
    {34, "LongestWinStreakGrouped", &HeadToHeadStatsDto::LongestWinStreakGrouped},
    {35, "CurrentWinStreakGrouped", &HeadToHeadStatsDto::CurrentWinStreakGrouped},
    {36, "LongestLosingStreakGrouped", &HeadToHeadStatsDto::LongestLosingStreakGrouped},
    {37, "CurrentLosingStreakGrouped", &HeadToHeadStatsDto::CurrentLosingStreakGrouped},
    {42, "TotalScore", &HeadToHeadStatsDto::TotalScore},
    {43, "OpponentTotalScore", &HeadToHeadStatsDto::OpponentTotalScore},
    {44, "MyLastBingoWord", &HeadToHeadStatsDto::MyLastBingoWord},
    {45, "OpponentLastBingoWord", &HeadToHeadStatsDto::OpponentLastBingoWord},
    {46, "OpponentLastBingoWordGrouped", &HeadToHeadStatsDto::OpponentLastBingoWordGrouped},
    {47, "MyLastBingoWordGrouped", &HeadToHeadStatsDto::MyLastBingoWordGrouped},
});

const RecordType EloStats::record = RecordType::Of<EloStats>("EloStats", nullptr, {
    {1, "Elo", &EloStats::Elo},
    {2, "PercentileFriends", &EloStats::PercentileFriends},
    {3, "PercentileGlobal", &EloStats::PercentileGlobal},
});

const RecordType SubscriberStats::record = RecordType::Of<SubscriberStats>("SubscriberStats", nullptr, {
    {1, "Lexaro", &SubscriberStats::Lexaro},
    {2, "Duels", &SubscriberStats::Duels},
    {3, "TwoLetterWordsPlayedPercent", &SubscriberStats::TwoLetterWordsPlayedPercent},
    {4, "ThreeLetterWordsPlayedPercent", &SubscriberStats::ThreeLetterWordsPlayedPercent},
    {5, "EasyExercisesCompleted", &SubscriberStats::EasyExercisesCompleted},
    {6, "MediumExercisesCompleted", &SubscriberStats::MediumExercisesCompleted},
    {7, "HardExercisesCompleted", &SubscriberStats::HardExercisesCompleted},
});

Text StatWord::Word() const {
    std::string word;
    for (auto& letter : Letters) word += letter->Letter;
    return word;
}

int StatWord::LettersPlayed() const {
    return int(std::ranges::count(Letters, StatWordLetterSource::PLAYED, [](auto& letter) { return letter->LetterSource; }));
}

int StatWord::Score() const {
    using enum TileModifier;
    int sum = 0, factor = 1;
    for (auto& letter : Letters) {
        sum += letter->Score * (letter->Modifier == DOUBLE_LETTER ? 2 : letter->Modifier == TRIPLE_LETTER ? 3 : 1);
        factor *= letter->Modifier == DOUBLE_WORD ? 2 : letter->Modifier == TRIPLE_WORD ? 3 : 1;
    }
    return sum * factor;
}

bool StatWordPlay::IsBingo() const { return std::ranges::any_of(PlayedWords, [](auto& word) { return word->IsBingoWord; }); }

int StatWordPlay::Score() const {
    int sum = IsBingo() ? 50 : 0;
    for (auto& word : PlayedWords) sum += word->Score();
    return sum;
}

static Ref<StatWord> Best(const std::vector<Ref<StatWord>>& words, auto measure) {
    return words.empty() ? nullptr : *std::ranges::max_element(words, {}, measure);
}

Ref<StatWord> StatWordPlay::LongestWord() const { return Best(PlayedWords, [](auto& word) { return word->Letters.size(); }); }
Ref<StatWord> StatWordPlay::HighestWord() const { return Best(PlayedWords, [](auto& word) { return word->Score(); }); }
Ref<StatWord> StatWordPlay::RootWord() const {
    return Best(PlayedWords, [](auto& word) { return std::pair(word->LettersPlayed(), word->Score()); });
}

}
