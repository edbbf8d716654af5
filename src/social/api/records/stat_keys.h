// The keys of statistics. A root, such as "Wins" or "Words.AverageScore", counts all games. A qualified key
// counts only some of them: "Wins.LEXARO.EXPRESS".
#pragma once
#include "base/date_time.h"
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro::LexaroStats {

// If there is a style, the key has it in place of the mode.
Text GetQualifiedStat(const Text& root, GameType type, GameStyle style, std::optional<GameMode> mode = {});
Text GetQualifiedStat(const Text& root, GameLocale locale);
inline Text GetQualifiedLexaroPvPStat(const Text& root) {
    return GetQualifiedStat(root, GameType::LEXARO, GameStyle::NON_TOURNAMENT_STYLE);
}
inline Text GetQualifiedDailyPuzzleStat(const Text& root) {
    return GetQualifiedStat(root, GameType::ANAGRAM, GameStyle::ALL, GameMode::DAILY_PUZZLE);
}
// All keys under which a game of this type and mode counts.
std::vector<Text> GetImpactedGroupings(const Text& root, GameType type, GameMode mode);

// These find the parts of a key. Upper and lower case don't matter.
GameType ExtractGameType(const Text& qualified);
GameStyle ExtractGameStyle(const Text& qualified);
std::optional<GameMode> ExtractGameMode(const Text& qualified);
Text GetRootStat(const Text& qualified);

// For some statistics, the day of their last change is stored, too, under a key of its own.
namespace LastDatePlayed {
bool IsKeyWhitelisted(const Text& key);
inline Text GetLastDatePlayedDayStatKey(const Text& key) {
    return "LastDatePlayedDay." + key;
}
inline int GetDayValue(DateTime date) {
    return int((date - DateTime::Min()).TotalDays());
}
DateTime GetDate(int dayValue);  // DateTime::Min() if the value isn't a valid day
}

// The keys of the statistics on one page of a profile. Each page is about one mode.
struct Page {
    GameMode mode = GameMode::MODERN;  // MODERN stands for all ordinary games

    explicit Page(GameMode gameMode);
    Text CounterKey(const Text& root) const;
    Text DayKey(const Text& root) const {
        return LastDatePlayed::GetLastDatePlayedDayStatKey(CounterKey(root));
    }
    // Puts the mode's name into the keys of percentiles and notable words: NamedKey("Highest",
    // "ScoringWord") is "HighestExpressScoringWord" for express games.
    Text NamedKey(const char* before, const char* after) const;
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
