/*
 * Counts how many players have each value of each figure, and ranks a player by these counts. A
 * row in place_counts stands for one count. Its column next holds the account id to go on from,
 * and is NULL once the count is complete. Constructing Places may begin a count, whose parts then
 * schedule one another until the accounts run out. The last part deletes the other counts.
 * PercentileOf reads the count that the constructor chose.
 */
#include "server/players/places.h"

#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "server/core/content.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/social/residents.h"
#include "social/api/records/profile.h"
#include "social/api/records/rating_config.h"

namespace Lexaro::Server {

// The server sends this request to itself until all players are counted. Other requests are answered in
// between.
static constexpr Endpoint<> ContinueCountRoute{HttpMethod::Post, "residents/places"};
static constexpr double SecondsBetweenParts = 0.05;

// Adds one player to this count, which has a row with a number of players per figure and value. A
// third player with the value 5 turns that row's 2 into 3.
static void CountPlayer(Database& database, const Value& countId, const ProfileDTO& profile) {
    for (auto& figures : {RatedFigures(database, profile), CountedFigures(database, profile)}) {
        for (auto& [name, value] : figures) {
            database.Run(
                "INSERT INTO places VALUES (?, ?, ?, 1) ON CONFLICT DO UPDATE SET players = players + 1",
                {countId, name, value});
            if (value <= 0) continue;  // can't be better than a later figure
            // Kept by user, so that PercentileOf can tell whether the player's own old value is
            // among the better ones.
            database.Run("INSERT OR REPLACE INTO counted_figures VALUES (?, ?, ?, ?)",
                {countId, profile.UserId, name, value});
        }
    }
}

static void CountNextPlayers(Call& call) {
    static constexpr int PlayersPerPart = 10;
    auto& database = call.database;
    const auto runningCount =
        database.Run("SELECT id, next FROM place_counts WHERE next NOTNULL ORDER BY id DESC LIMIT 1");
    if (runningCount.empty()) return;
    const Value& countId = runningCount[0][0];
    const Value& nextUserId = runningCount[0][1];
    std::vector<Ref<ProfileDTO>> profiles;
    // The first part of a count includes all computer players.
    if (nextUserId == Value(int64_t(0))) {
        for (auto* opponents : {&Opponents(), &Residents()}) {
            for (auto& opponent : *opponents) profiles.push_back(opponent->Profile());
        }
    }
    const auto people = database.Run(
        "SELECT id FROM accounts WHERE id >= ? ORDER BY id LIMIT ?", {nextUserId, PlayersPerPart});
    for (auto& row : people) profiles.push_back(FindProfile(database, row[0].To<int>()));
    for (auto& profile : profiles) {
        if (profile) CountPlayer(database, countId, *profile);
    }
    // A full part may have more accounts behind it. With 20 accounts, the parts have 10, 10 and 0,
    // and the empty one completes the count.
    if (people.size() == PlayersPerPart) {
        database.Run(
            "UPDATE place_counts SET next = ? WHERE id = ?", {people.back()[0].As<int64_t>() + 1, countId});
        ScheduleErrand(call, Residents().at(0)->UserId, SecondsBetweenParts, ContinueCountRoute());
        return;
    }
    database.Run("UPDATE place_counts SET next = NULL WHERE id = ?", {countId});
    database.Run("DELETE FROM place_counts WHERE id != ?", {countId});
    database.Run("DELETE FROM places WHERE count != ?", {countId});
    database.Run("DELETE FROM counted_figures WHERE count != ?", {countId});
}

Places::Places(Call& call) : _database(call.database) {
    const DateTime now = Clock::Instance()->ServerTime();
    const auto lastCount = _database.Run("SELECT begun FROM place_counts ORDER BY id DESC LIMIT 1");
    const auto age =
        lastCount.empty() ? TimeSpan() : now - DateTime(lastCount[0][0].To<int64_t>(), DateTimeKind::Utc);
    // Because of the absolute value, a clock that was set back by a whole period starts a new
    // count, too.
    if (lastCount.empty() || std::abs(age.TotalSeconds()) >= Settings::ScoreRules()->RecalculationPeriod) {
        _database.Run("INSERT INTO place_counts (begun, next) VALUES (?, 0)", {now.Ticks()});
        if (lastCount.empty()) {
            // Without an older count, a part of the players is better than none.
            CountNextPlayers(call);
        } else {
            // The older count gives the answers until this one is complete.
            ScheduleErrand(call, Residents().at(0)->UserId, 0, ContinueCountRoute());
        }
    }
    // The latest count that is complete, or else the one that is running.
    _countId = _database.Run("SELECT id FROM place_counts ORDER BY next NOTNULL, id DESC LIMIT 1")[0][0];
}

// If 1 of 5 players is better, the result is 1 + 99 * 1 / 4 = 25, rounded down. It is 1 if nobody
// is better, and 100 if all others are.
std::optional<int> Places::PercentileOf(int userId, const Text& figure, int value) const {
    const auto row = _database.Run(
        "SELECT ifnull(sum(players), 0), ifnull(sum(iif(value > ?, players, 0)), 0) FROM places "
        "WHERE count = ? AND figure = ?",
        {value, _countId, figure})[0];
    // The player's own figure may have fallen since the count. The old one doesn't make anybody else better.
    const auto ownBetter = _database.Run(
        "SELECT 1 FROM counted_figures WHERE count = ? AND user = ? AND figure = ? AND value > ?",
        {_countId, userId, figure, value});
    const int players = row[0].To<int>();
    const int better = row[1].To<int>() - int(ownBetter.size());
    // With a single player, the division below would be by zero.
    if (players < 2) return std::nullopt;
    // A player who came after the count isn't in it, so all of its players may be better. For two
    // of them, 1 + 99 * 2 / 1 = 199 is cut to 100.
    return value <= 0 ? 100 : std::min(1 + int(99LL * better / (players - 1)), 100);
}

static Ref<Response> ContinueCount(Call& call) {
    // The errands are sent in the name of a resident, so callers whom FindOpponent doesn't know
    // are refused.
    if (!FindOpponent(call.userId)) return Response::Failure(Errors::General::Unauthorized);
    CountNextPlayers(call);
    return Response::Success();
}

Routes PlaceRoutes() {
    return {
        {ContinueCountRoute, ContinueCount},
    };
}

}
