// A player's counters by name, such as wins, scores or how often a prize box was opened. The server also
// keeps other values among them, such as texts and dates.
//
//   counters.Increment("Wins", 1);
//   Update(counters, *game.Statistic);  // applies a statistic of a finished game
#pragma once
#include "base/value.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/statistics.h"
#include "spare/records/achievements.h"

namespace Kindrel {

class PlayerCounters {
public:
    PlayerCounters() = default;
    explicit PlayerCounters(Value::Map values) : _values(std::move(values)) {}
    const Value::Map& Values() const { return _values; }

    int64_t Get(const Text& name) const;  // 0 if it is missing; throws if it isn't a number
    void Set(const Text& name, Value value);
    int64_t Increment(const Text& name, int64_t amount);
    // Keep the lower or the higher value, and return it. For SetMin, 0 stands for a missing value.
    int64_t SetMin(const Text& name, int64_t value);
    int64_t SetMax(const Text& name, int64_t value);
    bool Remove(const Text& name);

    // All values that can be read as numbers.
    OrderedMap<Text, int64_t> Numbers(std::string_view prefix = "") const;
    // Rounded to the nearest number, and halves to the even one. 0 if `count` is 0 or missing.
    int64_t Average(const Text& total, const Text& count) const;

private:
    Value::Map _values;
};

// Applies the statistic to the counter of the same name. Returns false if its value doesn't count: if it adds
// 0, or if the counter has a better minimum or maximum.
bool Update(PlayerCounters& counters, const CustomStatistic& statistic);

Ref<PvPCustomStatDto> Inverted(const Ref<PvPCustomStatDto>& statistic);  // from the opponent's point of view

// The day to which daily counters belong. It ends at midnight in a time zone eight hours behind UTC.
DateTime DayOfCounters(DateTime utc);
inline bool IsValid(const UserDailyStats& stats, DateTime utc) {
    return stats.Date == DayOfCounters(utc);
}

// How a game ended for each of its players.
class GameOutcomes {
public:
    enum class Outcome { Won, Lost, Tied, Resigned };
    void Add(int userId, Outcome outcome, int64_t score = 0);  // throws if the player has already been added
    PlayerSingleGameStats& Of(int userId);  // throws if the player hasn't been added

private:
    std::map<int, PlayerSingleGameStats> _players;
};

}
