/*
 * Reads and changes named counters, applies the statistics of finished games to them and holds the
 * players' outcomes of a game. Changes go through Set or Remove, which also stamp the time under
 * LastUpdated in the same map. Update picks the change by the statistic's aggregation method.
 */
#include "spare/player_counters.h"
#include "spare/records/achievements.h"

namespace Kindrel {

static constexpr const char* LastUpdated = "LastUpdated";

int64_t PlayerCounters::Get(const Text& name) const {
    const auto value = _values.Get(name);
    return value.None() ? 0 : value.To<int64_t>();
}

void PlayerCounters::Set(const Text& name, Value value) {
    // The stamp goes in first, so a caller that sets LastUpdated itself keeps its own value.
    _values.Set(LastUpdated, DateTime::UtcNow());
    _values.Set(name, std::move(value));
}

int64_t PlayerCounters::Increment(const Text& name, int64_t amount) {
    Set(name, Get(name) + amount);
    return Get(name);
}

int64_t PlayerCounters::SetMin(const Text& name, int64_t value) {
    const int64_t known = Get(name);
    // A 0 is ignored. A tie isn't written either, so LastUpdated moves just when a new minimum is
    // stored.
    if (value == 0 || (known != 0 && known <= value)) return known;
    Set(name, value);
    return value;
}

int64_t PlayerCounters::SetMax(const Text& name, int64_t value) {
    // This writes even if the old maximum stays, so LastUpdated moves each time. A missing counter
    // reads as 0, so −3 would store 0.
    Set(name, std::max(value, Get(name)));
    return Get(name);
}

bool PlayerCounters::Remove(const Text& name) {
    const bool wasThere = _values.Remove(name);
    if (wasThere) _values.Set(LastUpdated, DateTime::UtcNow());
    return wasThere;
}

OrderedMap<Text, int64_t> PlayerCounters::Numbers(std::string_view prefix) const {
    OrderedMap<Text, int64_t> numbers;
    for (auto& [name, value] : _values) {
        if (value.None() || !name.View().starts_with(prefix)) continue;
        try {
            numbers.Add(name, value.To<int64_t>());
        } catch (const Exception&) {  // the value is a text or a date
        }
    }
    return numbers;
}

int64_t PlayerCounters::Average(const Text& total, const Text& count) const {
    const int64_t times = Get(count);
    // 10 over 4 is 2.5 and gives 2, while 14 over 4 is 3.5 and gives 4.
    return times ? std::llrint(double(Get(total)) / double(times)) : 0;
}

bool Update(PlayerCounters& counters, const CustomStatistic& statistic) {
    switch (statistic.AggregationMethod) {
        case AggregationMethod::Add:
            counters.Increment(statistic.Name, statistic.Value);
            return statistic.Value != 0;
        case AggregationMethod::Min:
            // A tie counts too: 5 against a minimum of 5 returns true.
            return counters.SetMin(statistic.Name, statistic.Value) == statistic.Value;
        case AggregationMethod::Max:
            return counters.SetMax(statistic.Name, statistic.Value) == statistic.Value;
        case AggregationMethod::Set: counters.Set(statistic.Name, statistic.Value); return true;
    }
    return false;
}

Ref<PvPCustomStatDto> Inverted(const Ref<PvPCustomStatDto>& statistic) {
    auto inverted = DeepCopy(statistic);
    if (auto blowout = inverted.As<BiggestBlowoutStatDto>()) {
        std::swap(blowout->Score, blowout->OpponentScore);
    }
    if (auto close = inverted.As<ClosestGameStatDto>()) std::swap(close->Score, close->OpponentScore);
    return inverted;
}

DateTime DayOfCounters(DateTime utc) {
    // 07:59 UTC on June 2 becomes 23:59 on June 1, and 08:00 starts June 2. The offset is fixed,
    // without daylight saving time.
    return utc.AddHours(-8).Date();
}

void GameOutcomes::Add(int userId, Outcome outcome, int64_t score) {
    auto [entry, isNew] = _players.try_emplace(userId);
    // try_emplace left the existing entry as it was, so the first outcome stands.
    if (!isNew) throw InvalidOperation("A player with that id has been already added");
    auto& player = entry->second;
    player.User = userId;
    player.Score = score;
    if (outcome == Outcome::Won) {
        player.Winner = true;
    } else if (outcome == Outcome::Lost) {
        player.Looser = true;
    } else if (outcome == Outcome::Tied) {
        player.Tie = true;
    } else {
        player.Resigned = true;
    }
}

PlayerSingleGameStats& GameOutcomes::Of(int userId) {
    auto found = _players.find(userId);
    if (found == _players.end()) throw InvalidOperation("You must Add a player first");
    // std::map keeps this reference valid while other players are added.
    return found->second;
}

}
