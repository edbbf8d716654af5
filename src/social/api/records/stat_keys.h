// The names of statistics. A root ("Wins", "Words.AverageScore") counts all games; qualified, it counts some:
// "Wins.LEXARO.EXPRESS".
#pragma once
#include "base/date_time.h"
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro::LexaroStats {

// a style hides the mode
Text GetQualifiedStat(const Text& root, GameType type, GameStyle style, std::optional<GameMode> mode = {});
Text GetQualifiedStat(const Text& root, GameLocale locale);
inline Text GetQualifiedLexaroPvPStat(const Text& root) {
    return GetQualifiedStat(root, GameType::LEXARO, GameStyle::NON_TOURNAMENT_STYLE);
}
inline Text GetQualifiedDailyPuzzleStat(const Text& root) {
    return GetQualifiedStat(root, GameType::ANAGRAM, GameStyle::ALL, GameMode::DAILY_PUZZLE);
}
// all under which such a game counts
std::vector<Text> GetImpactedGroupings(const Text& root, GameType type, GameMode mode);

// In any case of their letters.
GameType ExtractGameType(const Text& qualified);
GameStyle ExtractGameStyle(const Text& qualified);
std::optional<GameMode> ExtractGameMode(const Text& qualified);
Text GetRootStat(const Text& qualified);

// The day on which they last changed is kept for some statistics.
namespace LastDatePlayed {
bool IsKeyWhitelisted(const Text& key);
inline Text GetLastDatePlayedDayStatKey(const Text& key) {
    return "LastDatePlayedDay." + key;
}
inline int GetDayValue(DateTime date) {
    return int((date - DateTime::Min()).TotalDays());
}
DateTime GetDate(int dayValue);  // the earliest for one that no calendar has
}

// The names under which the games of one page of a profile are counted.
struct Page {
    GameMode mode = GameMode::MODERN;  // which stands for all ordinary games

    explicit Page(GameMode of);
    Text Counter(const Text& root) const;
    Text Day(const Text& root) const { return LastDatePlayed::GetLastDatePlayedDayStatKey(Counter(root)); }
    // percentiles and notable words: "Highest" "Express" "ScoringWord"
    Text Named(const char* before, const char* after) const;
};

}

namespace Lexaro::HeadToHeadStatsHelper {

inline Text GetQualifiedStatKey(GameType type, GameMode mode) {
    return LexaroStats::GetQualifiedStat("", type, GameStyle::ALL, mode);
}
inline Text GetQualifiedStatKey(int userId, GameType type, GameMode mode) {
    return Concat(userId, GetQualifiedStatKey(type, mode));
}

}
