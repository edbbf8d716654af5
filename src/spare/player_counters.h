// A player's counters by name, as games keep them: wins, scores, how often a box was opened. What else the server knows by such
// names (texts, dates) stands among them.
//
//   counters.Increment("Wins", 1);
//   Update(counters, *game.Statistic);   // what a finished game counts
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

    int64_t Get(const Text& name) const;  // 0 when it is missing; throws when it is no number
    void Set(const Text& name, Value value);
    int64_t Increment(const Text& name, int64_t amount);
    int64_t SetMin(const Text& name, int64_t value);  // 0 is no minimum, neither kept nor new
    int64_t SetMax(const Text& name, int64_t value);
    bool Remove(const Text& name);

    OrderedMap<Text, int64_t> Numbers(std::string_view prefix = "") const;  // whatever can be read as one
    // to the nearest, halves to the even one
    int64_t Average(const Text& total, const Text& count) const;

private:
    Value::Map _values;
};

// Whether the statistic holds now, through this or before.
bool Update(PlayerCounters& counters, const CustomStatistic& statistic);

Ref<PvPCustomStatDto> Inverted(const Ref<PvPCustomStatDto>& statistic);  // as the opponent sees it

// The counters of one day end at midnight, eight hours behind UTC.
DateTime DayOfCounters(DateTime utc);
inline bool IsValid(const UserDailyStats& stats, DateTime utc) {
    return stats.Date == DayOfCounters(utc);
}

// How a game ended for each of its players.
class GameOutcomes {
public:
    enum class Outcome { Won, Lost, Tied, Resigned };
    void Add(int userId, Outcome outcome, int64_t score = 0);  // throws when he is there already
    PlayerSingleGameStats& Of(int userId);  // throws when he is not

private:
    std::map<int, PlayerSingleGameStats> _players;
};

}
