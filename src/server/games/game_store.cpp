/*
 * Stores games in an SQLite database and answers questions about who plays in them. A row of
 * `games` has the whole game packed beside its version and summary, a row of `seats` ties a player
 * to a game, and `deadlines` tells when a turn runs out. Save must come before AddPlayers for a
 * new game, because the seats are derived from its row. Leaving or closing a game sets `done` on
 * seats and deletes nothing, so queries tell open games from past ones by that flag.
 */
#include "server/games/game_store.h"

#include "modes/api/records/settings.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "rules/board/game_options.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_summary.h"
#include "server/core/content.h"
#include "server/core/packing.h"
#include "server/core/world_clock.h"
#include "server/players/accounts.h"

namespace Lexaro::Server {

// Takes the last column of each row. Games that can't be unpacked are skipped, so the result can
// be shorter than `rows`.
static std::vector<Ref<GameDetailDto>> ReadGames(const std::vector<Database::Row>& rows) {
    std::vector<Ref<GameDetailDto>> games;
    for (auto& row : rows) {
        if (auto game = UnpackStored<GameDetailDto>(row.back())) games.push_back(game);
    }
    return games;
}

static Ref<GameDetailDto> ReadSingleGame(const std::vector<Database::Row>& rows) {
    const auto games = ReadGames(rows);
    return games.empty() ? nullptr : games[0];
}

Ref<GameDetailDto> GameStore::Find(const Text& id) const {
    return ReadSingleGame(_database.Run("SELECT game FROM games WHERE id = ?", {id}));
}

// Finds the game if this player has a seat in it, even one already left, since `done` isn't
// tested.
Ref<GameDetailDto> GameStore::Find(const Text& id, int userId) const {
    return ReadSingleGame(_database.Run(
        "SELECT game FROM games JOIN seats ON game_id = id WHERE id = ? AND user = ?", {id, userId}));
}

// When the player on turn runs out of time.
static std::optional<DateTime> DeadlineOf(const GameDetailDto& game) {
    // The kinds of clock are tried in turn, and the first parcel found decides. In the arena the
    // deadline lies behind Expiration by the confirmation buffer, the stale time and the seconds
    // for late words.
    if (auto arenaRound = GetParcel<SitNGoDataParcel>(game.Data)) {
        const auto clock = GetParcelOrFail<TimeLimitDataParcel>(game.Data);
        return clock->Expiration.AddMilliseconds(clock->TimeLimitConfirmationBuffer + arenaRound->StaleTime)
            .AddSeconds(Settings::ArenaLateWordsSeconds());
    }
    if (auto clocks = GetParcel<BlitzTimerDataParcel>(game.Data)) return clocks->CurrentTurnExpiration;
    auto overtime = GetParcel<OverTimeDataParcel>(game.Data);
    auto currentPlayer = overtime ? overtime->PlayerOverTimeState.Get(game.CurrentPlayerId) : nullptr;
    // The first turn has no limit.
    if (!currentPlayer || GetParcelOrFail<GameRulesDataParcel>(game.Data)->TurnCount() == 0) {
        return std::nullopt;
    }
    // Without a turn date the time counts from the start of the game. With 40 seconds left and 60
    // of overtime, the deadline is 101 seconds after the last turn.
    return game.LastTurnDate.value_or(game.StartDate)
        .AddSeconds(
            currentPlayer->TimeLimitSecondsLeft + GetOverTime(overtime->OverTimeType).TotalSeconds() + 1);
}

// Keeps the server's date from jumping while a round is played against time, at least until the next turn.
// Before the first turn Expiration isn't set: the client is still opening the board.
static void DelayClockSteps(const GameDetailDto& game) {
    static constexpr double SecondsBetweenTurns = 30;
    const auto limit = GetParcel<TimeLimitDataParcel>(game.Data);
    if (!limit || game.IsGameOver()) return;
    const auto deadline = DeadlineOf(game);
    // While Expiration isn't set, the later of the two dates is the start of the game. Without a
    // deadline, a game started at 12:00:00 then holds back the steps until 12:00:30.
    const DateTime turnEnd = std::max(limit->Expiration, game.StartDate);
    WorldClock::DelayStepsUntil(deadline.value_or(turnEnd.AddSeconds(SecondsBetweenTurns)));
}

void GameStore::Save(const GameDetailDto& game) const {
    DelayClockSteps(game);
    // The summary stays empty while the game runs, and FindChangedResults relies on that to skip
    // the game.
    _database.Run("INSERT OR REPLACE INTO games (id, version, game, summary) VALUES (?, ?, ?, ?)",
        {game.GameId, game.Version, Pack(game), game.IsGameOver() ? Pack(*Summarize(game)) : Bytes()});
    // REPLACE inserts the game anew under a new rowid, normally the highest one, so `latest` sorts
    // a player's games by when they were saved. This must run before the INSERT into `deadlines`,
    // which would change last_insert_rowid().
    _database.Run("UPDATE seats SET latest = last_insert_rowid() WHERE game_id = ?", {game.GameId});
    const auto deadline = DeadlineOf(game);
    if (!deadline) return;
    if (game.IsGameOver()) {
        _database.Run("DELETE FROM deadlines WHERE game_id = ?", {game.GameId});
    } else {
        _database.Run("INSERT OR REPLACE INTO deadlines VALUES (?, ?)", {game.GameId, deadline->Ticks()});
    }
}

// Needs the row that Save has written: the INSERT selects from `games`, so without that row it
// adds no seat and reports no error. Ids of 0 or below get no seat.
void GameStore::AddPlayers(const GameDetailDto& game) const {
    for (auto& player : game.Players) {
        if (player->UserId > 0) {
            _database.Run(
                "INSERT INTO seats (user, game_id, latest) SELECT ?, id, rowid FROM games WHERE id = ?",
                {player->UserId, game.GameId});
        }
    }
}

// The ids of games whose version differs from the one in `knownVersions`. Removes all games in
// `currentVersions` from `knownVersions`.
static std::vector<Text> FindChangedIds(
    const std::vector<Database::Row>& currentVersions, OrderedMap<Text, int>& knownVersions) {
    // With A at 3, B at 5 and C at 1 known, and A at 4 and B at 5 in the rows, the result is A,
    // and C at 1 stays in `knownVersions`.
    std::vector<Text> changedIds;
    std::unordered_set<std::string_view> listedIds;
    for (auto& row : currentVersions) {
        auto& id = row[0].As<Text>();
        // An unknown game falls back to version -1 and so counts as changed.
        if (knownVersions.Get(id, -1) != row[1].To<int>()) changedIds.push_back(id);
        listedIds.insert(id.View());
    }
    OrderedMap<Text, int> otherVersions;
    for (auto& [id, version] : knownVersions) {
        if (!listedIds.contains(id.View())) otherVersions.Set(id, version);
    }
    knownVersions = std::move(otherVersions);
    return changedIds;
}

std::vector<Ref<GameDetailDto>> GameStore::FindChanged(
    int userId, OrderedMap<Text, int>& knownVersions) const {
    // Reads the versions first, so that unchanged games needn't be loaded and unpacked. CROSS JOIN
    // makes SQLite go through the seats before the games, and INDEXED BY makes the query fail
    // rather than run without the index.
    const auto versions = _database.Run(
        "SELECT id, version FROM seats INDEXED BY open_seats CROSS JOIN games ON game_id = id "
        "WHERE user = ? AND NOT done",
        {userId});
    std::vector<Ref<GameDetailDto>> changedGames;
    for (auto& id : FindChangedIds(versions, knownVersions)) {
        if (auto game = Find(id)) changedGames.push_back(game);
    }
    return changedGames;
}

std::vector<Ref<GameSummaryDto>> GameStore::FindChangedResults(
    int userId, OrderedMap<Text, int>& knownVersions) const {
    // Games that the player has left are included, but those without another player's seat are
    // not.
    const auto versions = _database.Run(
        "SELECT id, version FROM seats a CROSS JOIN games INDEXED BY game_versions ON game_id = id "
        "WHERE user = ? AND EXISTS (SELECT 1 FROM seats b WHERE b.game_id = id AND b.user <> a.user)",
        {userId});
    std::vector<Ref<GameSummaryDto>> changedResults;
    for (auto& id : FindChangedIds(versions, knownVersions)) {
        const auto rows =
            _database.Run("SELECT summary FROM games INDEXED BY game_summaries WHERE id = ?", {id});
        const auto storedSummary = rows.empty() ? Database::Cell() : rows[0][0];
        if (storedSummary.None()) {
            // An older server has saved the game without a summary, or the index is damaged.
            if (auto game = Find(id); game && game->IsGameOver()) changedResults.push_back(Summarize(*game));
        } else if (storedSummary != Value(Bytes())) {  // empty while the game is running
            if (auto summary = UnpackStored<GameSummaryDto>(storedSummary)) changedResults.push_back(summary);
        }
    }
    return changedResults;
}

// Loads one open game after another until one matches. The query sets no order, so if several
// match, any of them may be returned.
Ref<GameDetailDto> GameStore::FindOpen(
    int userId, const std::function<bool(const GameDetailDto&)>& matches) const {
    for (auto& row : _database.Run(
             "SELECT game_id FROM seats INDEXED BY open_seats WHERE user = ? AND NOT done", {userId})) {
        if (auto game = Find(row[0].As<Text>()); game && matches(*game)) return game;
    }
    return nullptr;
}

// `maxGames` limits how many games are looked at, not how many match: with 10, a match that is the
// eleventh latest isn't found. Games that the player has left count as well.
Ref<GameDetailDto> GameStore::FindLast(
    int userId, int maxGames, const std::function<bool(const GameDetailDto&)>& matches) const {
    for (auto& row : _database.Run(
             "SELECT game_id FROM seats WHERE user = ? ORDER BY latest DESC LIMIT ?", {userId, maxGames})) {
        if (auto game = Find(row[0].As<Text>()); game && matches(*game)) return game;
    }
    return nullptr;
}

std::vector<Ref<GameDetailDto>> GameStore::FindOverdue(int userId, DateTime date) const {
    return ReadGames(_database.Run(
        "SELECT game FROM deadlines JOIN seats USING (game_id) JOIN games ON id = game_id WHERE user = ? "
        "AND due < ?",
        {userId, date.Ticks()}));
}

std::optional<DateTime> GameStore::FindDeadline(const Text& id) const {
    const auto rows = _database.Run("SELECT due FROM deadlines WHERE game_id = ?", {id});
    return rows.empty() ? std::nullopt : std::optional(DateTime(rows[0][0].To<int64_t>(), DateTimeKind::Utc));
}

std::vector<Text> GameStore::GamesWithDeadline() const {
    std::vector<Text> ids;
    for (auto& row : _database.Run("SELECT game_id FROM deadlines")) ids.push_back(row[0].As<Text>());
    return ids;
}

static std::vector<int> ReadUserIds(const std::vector<Database::Row>& rows) {
    std::vector<int> users;
    for (auto& row : rows) users.push_back(row[0].To<int>());
    return users;
}

std::vector<int> GameStore::PlayersOf(const Text& id) const {
    return ReadUserIds(_database.Run("SELECT user FROM seats WHERE game_id = ? ORDER BY user", {id}));
}

// The query begins with the games of `userId`. Those of a computer player would be too many: it plays with
// everybody and never leaves a game.
std::vector<Text> GameStore::FindShared(int userId, int otherId, bool includeLeftGames) const {
    // Without left games, just the first player's seat must be open; the other player may have
    // left. The order of the arguments therefore matters.
    const char* query = includeLeftGames
        ? "SELECT game_id FROM seats a CROSS JOIN seats b USING (game_id) WHERE a.user = ? AND b.user = ?"
        : "SELECT game_id FROM seats a INDEXED BY open_seats CROSS JOIN seats b USING (game_id) "
          "WHERE a.user = ? AND b.user = ? AND NOT a.done";
    std::vector<Text> ids;
    for (auto& row : _database.Run(query, {userId, otherId})) {
        ids.push_back(row[0].As<Text>());
    }
    return ids;
}

// Each list includes `userId`, because b also matches the player's own seat. The map groups the
// rows, which come in no fixed order, by game.
std::vector<std::vector<int>> GameStore::PlayersOfOpenGames(int userId) const {
    std::map<Text, std::vector<int>> playersByGame;
    for (auto& row : _database.Run(
             "SELECT game_id, b.user FROM seats a INDEXED BY open_seats JOIN seats b USING (game_id) "
             "WHERE a.user = ? AND NOT a.done",
             {userId})) {
        playersByGame[row[0].As<Text>()].push_back(row[1].To<int>());
    }
    return {std::views::values(playersByGame).begin(), std::views::values(playersByGame).end()};
}

// Between people the answer depends on the direction. If 1 has left their one shared game and 2
// hasn't, IsPeer(1, 2) is true and IsPeer(2, 1) is false.
bool GameStore::IsPeer(int userId, int otherId) const {
    if (userId == otherId) return false;
    // Computer players never leave a game.
    const auto sharedGames =
        IsPerson(otherId) ? FindShared(otherId, userId, false) : FindShared(userId, otherId);
    return !sharedGames.empty();
}

// Without left games, both seats must be open, unlike in FindShared, which tests one of them.
std::vector<int> GameStore::OpponentsOf(int userId, bool includeLeftGames) const {
    const char* query = includeLeftGames
        ? "SELECT DISTINCT b.user FROM seats a JOIN seats b USING (game_id) "
          "WHERE a.user = ? AND b.user != a.user"
        : "SELECT DISTINCT b.user FROM seats a INDEXED BY open_seats JOIN seats b USING (game_id) "
          "WHERE a.user = ? AND b.user != a.user AND NOT a.done AND NOT b.done";
    return ReadUserIds(_database.Run(query, {userId}));
}

std::vector<int> GameStore::OpponentsWithoutAccount(int userId) const {
    return ReadUserIds(_database.Run(
        "SELECT DISTINCT b.user FROM seats a INDEXED BY open_seats JOIN seats b USING (game_id) "
        "WHERE a.user = ? AND b.user != a.user AND NOT a.done "
        "AND NOT EXISTS (SELECT 1 FROM accounts WHERE id = b.user)",
        {userId}));
}

// False also for a player who has never had a seat in the game.
bool GameStore::HasLeft(const Text& id, int userId) const {
    return !_database.Run("SELECT 1 FROM seats WHERE game_id = ? AND user = ? AND done", {id, userId})
                .empty();
}

// count(*) gives one row even if nothing matches, so reading [0][0] needs no check.
int GameStore::CountOpen(int userId) const {
    return _database
        .Run("SELECT count(*) FROM seats INDEXED BY open_seats WHERE user = ? AND NOT done", {userId})[0][0]
        .To<int>();
}

// The seat itself stays, so PlayersOf and FindLast still find it.
void GameStore::Leave(const Text& id, int userId) const {
    _database.Run("UPDATE seats SET done = 1 WHERE game_id = ? AND user = ?", {id, userId});
}
void GameStore::Close(const Text& id) const {
    _database.Run("UPDATE seats SET done = 1 WHERE game_id = ?", {id});
}

}
