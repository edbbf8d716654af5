/*
 * Keeps the running counters in players' profiles up to date from the events of a game, and reads
 * single counters back. CountStatistics() takes the events out of the game, adds those of each
 * player with Add(), lets Conclude() derive averages, streak and best score from the sums, and
 * then saves the profile. Conclude() must come last, because it reads what Add() has just written.
 */
#include "server/statistics.h"

#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/classic_stats.h"
#include "server/accounts.h"
#include "server/opponents.h"

namespace Lexaro::Server {

static constexpr const char* TurnBased = ".LEXARO.NON_TOURNAMENT_STYLE";  // counters of these games alone

// A player without a profile has 0 in every counter.
int64_t PlayerStatistics::GetStat(int userId, const Text& key) {
    auto profile = FindProfile(database, userId);
    return profile ? profile->Stats->UserStats.Get(key) : 0;
}

// Each amount goes in twice, under the plain name and under the name with the suffix. Conclude()
// reads and writes only the second kind.
static void Add(OrderedMap<Text, int>& counters, const StatsUpdateEvent& event) {
    for (auto& [name, more] : event.StatUpdates) {
        counters[name] += more;
        counters[name + TurnBased] += more;
    }
}

// What follows from the counters.
static void Conclude(OrderedMap<Text, int>& counters, const GameDetailDto& game, int userId) {
    auto counter = [&](const char* name) -> int& { return counters[Concat(name, TurnBased)]; };
    // Whole-number division: 250 points in 3 games give 83. The divisor is at least 1, so a player
    // who has finished nothing yet gets no division by zero.
    auto average = [&](const char* sum, const char* count) { return counter(sum) / std::max(counter(count), 1); };
    const int word = average("Words.TotalScore", "Words.PlayedCount"), match = average("Game.PlayedGamesTotalScore", "GamesPlayed");
    counter("Words.AverageScore") = word;
    counter("AverageScore") = match;
    if (!game.IsGameOver()) return;
    int& streak = counter("WinStreak");
    // After three wins, a fourth makes this 4, and any other result sets it back to 0.
    streak = game.WinningPlayerId == userId ? streak + 1 : 0;
    int& best = counter("HighScore");
    best = std::max(best, game.Player(userId)->Score);
}

void CountStatistics(Database& database, const GameDetailDto& game) {
    // Taking the events out leaves the parcel empty, so that the next call counts only newer ones.
    auto events = std::exchange(GetParcelOrFail<GameRulesDataParcel>(game.Data)->Events, {});
    for (auto& player : game.Players) {
        const int userId = player->UserId;
        auto profile = FindOpponent(userId) ? nullptr : FindProfile(database, userId);
        if (!profile) continue;
        auto& counters = profile->Stats->UserStats;
        for (auto& event : events) {
            auto counted = event.As<StatsUpdateEvent>();
            // End events are skipped here because the block below builds them for each player.
            // Otherwise the end would count twice for a player who has one in the list.
            if (counted && counted->UserId == userId && !counted.Is<TurnBasedGameEndEvent>()) Add(counters, *counted);
        }
        if (game.IsGameOver()) {  // for each player, whoever ended it
            Add(counters, TurnBasedGameEndEvent(game, userId));
            Add(counters, LexaroGameEndEvent(game, userId));
        }
        Conclude(counters, game, userId);
        SaveProfile(database, *profile);
    }
}

}
