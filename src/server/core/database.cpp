#include "server/core/database.h"

#include "rules/triggers/event_tables.h"
#include "server/api/server_process.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Records are stored in the same form in which they are sent. Values that statements search for have columns
// of their own beside the record.
//
// Add new columns at the end of their table, because existing files get them there, and many statements name
// no columns.
static constexpr const char* Tables[] = {
    // brief: the profile without most statistics. name: in lower case. hides: see enum Hides
    "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, device TEXT, profile BLOB, brief BLOB, name TEXT, hides INTEGER, created INTEGER, average INTEGER)",
    "CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, user INTEGER, device TEXT, UNIQUE (user, device))",
    "CREATE TABLE IF NOT EXISTS identities (provider INTEGER, secret TEXT, user INTEGER, PRIMARY KEY (provider, secret)) WITHOUT ROWID",
    // user: the last player who signed in on the device
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",
    // Players who started without a connection to this server. guest: an id that the client has chosen
    "CREATE TABLE IF NOT EXISTS guests (guest TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",
    // session: the one that was opened with the code
    "CREATE TABLE IF NOT EXISTS recovery_codes (user INTEGER PRIMARY KEY, code TEXT UNIQUE, session TEXT)",
    "CREATE TABLE IF NOT EXISTS passwords (user INTEGER PRIMARY KEY, email TEXT UNIQUE, salt TEXT, digest BLOB, rounds INTEGER DEFAULT 20000)",
    "CREATE TABLE IF NOT EXISTS leagues (user INTEGER PRIMARY KEY, round INTEGER, tier INTEGER DEFAULT 0, rivals INTEGER DEFAULT 0, least, most)",
    "CREATE TABLE IF NOT EXISTS accepted_terms (user INTEGER PRIMARY KEY, version INTEGER)",
    "CREATE TABLE IF NOT EXISTS possessions (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS purchases (proof TEXT PRIMARY KEY, user INTEGER, id TEXT, granted BLOB, seen INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS purchase_limits (user INTEGER, listing TEXT, count INTEGER, until INTEGER, PRIMARY KEY (user, listing))",
    "CREATE TABLE IF NOT EXISTS client_actions (user INTEGER, id TEXT, PRIMARY KEY (user, id)) WITHOUT ROWID",
    // medals: the medals of the masters event in which the box was won
    "CREATE TABLE IF NOT EXISTS prize_boxes (id TEXT PRIMARY KEY, user INTEGER, key TEXT, contents BLOB, granted INTEGER, medals TEXT)",
    // count: how many videos were offered that day
    "CREATE TABLE IF NOT EXISTS box_videos (user INTEGER, day INTEGER, count INTEGER, PRIMARY KEY (user, day)) WITHOUT ROWID",
    // Boxes in which a league increases the stars
    "CREATE TABLE IF NOT EXISTS league_boxes (id TEXT PRIMARY KEY) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS card_packs (id TEXT PRIMARY KEY, user INTEGER, key TEXT, state INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS album_claims (user INTEGER, album TEXT, book TEXT, PRIMARY KEY (user, album, book)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS master_draws (user INTEGER PRIMARY KEY, draw BLOB)",
    "CREATE TABLE IF NOT EXISTS awarded_games (id TEXT PRIMARY KEY) WITHOUT ROWID",
    // key: of a metagame object
    "CREATE TABLE IF NOT EXISTS earned (user INTEGER, key TEXT, time INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS charms (id INTEGER PRIMARY KEY AUTOINCREMENT, user INTEGER, variant TEXT, active INTEGER, until INTEGER)",
    "CREATE TABLE IF NOT EXISTS loot_states (user INTEGER PRIMARY KEY, state BLOB)",
    "CREATE TABLE IF NOT EXISTS opponent_stats (user INTEGER PRIMARY KEY, stats BLOB)",
    "CREATE TABLE IF NOT EXISTS head_to_head (user INTEGER, other INTEGER, stats BLOB, words INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS recent_plays (id INTEGER PRIMARY KEY, user INTEGER, time INTEGER, play BLOB, duel INTEGER DEFAULT 0)",
    // next: the first player who hasn't been counted yet; null when the count is complete
    "CREATE TABLE IF NOT EXISTS place_counts (id INTEGER PRIMARY KEY, begun INTEGER, next INTEGER)",
    "CREATE TABLE IF NOT EXISTS places (count INTEGER, figure TEXT, value INTEGER, players INTEGER, PRIMARY KEY (count, figure, value)) WITHOUT ROWID",
    // What each player has contributed to a count
    "CREATE TABLE IF NOT EXISTS counted_figures (count INTEGER, user INTEGER, figure TEXT, value INTEGER, PRIMARY KEY (count, user, figure)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS boosted_levels (user INTEGER, level INTEGER, PRIMARY KEY (user, level)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS favorites (user INTEGER, other INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS invitations (code TEXT PRIMARY KEY, user INTEGER, channel TEXT, UNIQUE (user, channel)) WITHOUT ROWID",
    // Players who joined through an invitation
    "CREATE TABLE IF NOT EXISTS invited (user INTEGER PRIMARY KEY, inviter INTEGER)",
    "CREATE TABLE IF NOT EXISTS match_days (user INTEGER, day INTEGER, other INTEGER, game TEXT, won DEFAULT 0, PRIMARY KEY (user, day)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS phones (user INTEGER PRIMARY KEY, number TEXT, code TEXT, due INTEGER, verified DEFAULT 0, country TEXT)",
    "CREATE TABLE IF NOT EXISTS contacts (user INTEGER, number TEXT, PRIMARY KEY (user, number)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_members (room TEXT, user INTEGER, role INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_edits (room TEXT PRIMARY KEY, name TEXT, description TEXT)",
    // Pictures that room leaders have uploaded
    "CREATE TABLE IF NOT EXISTS room_pictures (room TEXT PRIMARY KEY, address TEXT)",
    "CREATE TABLE IF NOT EXISTS room_days (room TEXT, user INTEGER, next INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_scores (room TEXT, week INTEGER, user INTEGER, points, wins, PRIMARY KEY (room, week, user))",
    "CREATE TABLE IF NOT EXISTS tournaments (id TEXT PRIMARY KEY, room TEXT, status INTEGER, ended INTEGER, state BLOB)",
    "CREATE TABLE IF NOT EXISTS chat_marks (user INTEGER, mark TEXT, other, PRIMARY KEY (user, mark, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS chat_messages (room TEXT, time INTEGER, sender INTEGER, type TEXT, text TEXT, hidden, PRIMARY KEY (room, time))",
    "CREATE TABLE IF NOT EXISTS reports (user INTEGER, other INTEGER, time INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    // All times are in ticks.
    "CREATE TABLE IF NOT EXISTS presence (user INTEGER PRIMARY KEY, seen INTEGER, returned INTEGER, hidden INTEGER)",
    // summary: empty until the game has ended
    "CREATE TABLE IF NOT EXISTS games (id TEXT PRIMARY KEY, version INTEGER, game BLOB, summary BLOB)",
    "CREATE TABLE IF NOT EXISTS ladder_climbs (user INTEGER, key TEXT, kind TEXT, state BLOB, closed DEFAULT 0, PRIMARY KEY (user, key))",
    "CREATE TABLE IF NOT EXISTS puzzles (id TEXT PRIMARY KEY, user INTEGER, game BLOB)",
    // ends: in ticks
    "CREATE TABLE IF NOT EXISTS journeys (user INTEGER, key TEXT, state BLOB, ends INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    // due: in ticks
    "CREATE TABLE IF NOT EXISTS hearts (user INTEGER PRIMARY KEY, due INTEGER)",
    "CREATE TABLE IF NOT EXISTS puzzle_languages (user INTEGER PRIMARY KEY, language INTEGER)",
    "CREATE TABLE IF NOT EXISTS calendars (user INTEGER, key TEXT, state BLOB, settled DEFAULT 0, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS showdowns (user INTEGER PRIMARY KEY, entrant BLOB)",
    // latest: the game's rowid, which grows each time the game is saved
    "CREATE TABLE IF NOT EXISTS seats (user INTEGER, game_id TEXT, done INTEGER DEFAULT 0, latest INTEGER, PRIMARY KEY (user, game_id)) WITHOUT ROWID",
    // Games with a running clock. due: in ticks
    "CREATE TABLE IF NOT EXISTS deadlines (game_id TEXT PRIMARY KEY, due INTEGER)",
    // Requests that residents, who are computer players, will send
    "CREATE TABLE IF NOT EXISTS errands (due INTEGER, user INTEGER, method INTEGER, route TEXT, body BLOB, tried INTEGER DEFAULT 0, PRIMARY KEY (user, route, body))",
    "CREATE TABLE IF NOT EXISTS live_matches (id TEXT PRIMARY KEY, game_id TEXT UNIQUE, inviter, invited, rematch, until INTEGER, accepted DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS live_seekers (user INTEGER PRIMARY KEY, language INTEGER, since INTEGER, game_id TEXT)",
    "CREATE TABLE IF NOT EXISTS tallies (user INTEGER, key TEXT, day INTEGER, count INTEGER, PRIMARY KEY (user, key, day)) WITHOUT ROWID",
    // The sums over all days
    "CREATE TABLE IF NOT EXISTS counted (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS challenges (user INTEGER, id TEXT, acknowledged DEFAULT 0, dismissed DEFAULT 0, extended DEFAULT 0, PRIMARY KEY (user, id))",
    "CREATE TABLE IF NOT EXISTS arena_games (game_id TEXT UNIQUE, user INTEGER, room TEXT, due INTEGER, score DEFAULT 0, state DEFAULT 0, paid TEXT DEFAULT '', price INTEGER DEFAULT 0, entered INTEGER DEFAULT 0, level INTEGER DEFAULT 1, stars INTEGER)",
    "CREATE TABLE IF NOT EXISTS inbox (number INTEGER PRIMARY KEY, user INTEGER, id TEXT, claimed DEFAULT 0, entry BLOB, UNIQUE (user, id))",
    "CREATE TABLE IF NOT EXISTS feature_stats (user INTEGER, feature INTEGER, stats BLOB, PRIMARY KEY (user, feature))",
    "CREATE TABLE IF NOT EXISTS feature_actions (user INTEGER, feature INTEGER, PRIMARY KEY (user, feature)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS answers (signature TEXT PRIMARY KEY, answer BLOB, day INTEGER DEFAULT (unixepoch() / 86400), session TEXT, time INTEGER)",
};

// Each search has an index. Without one, a request would read the rows of all players.
static constexpr const char* Indexes[] = {
    "CREATE INDEX IF NOT EXISTS accounts_by_name ON accounts (name)",
    // In the table, these columns lie behind long profiles, which would have to be read, too.
    "CREATE INDEX IF NOT EXISTS accounts_in_outline ON accounts (id, name, hides, created, average)",
    "CREATE INDEX IF NOT EXISTS accounts_by_device ON accounts (device)",
    "CREATE INDEX IF NOT EXISTS devices_by_user ON devices (user)",
    "CREATE INDEX IF NOT EXISTS guests_by_user ON guests (user)",
    "CREATE INDEX IF NOT EXISTS identities_by_user ON identities (user)",
    "CREATE INDEX IF NOT EXISTS phones_by_number ON phones (number)",
    "CREATE INDEX IF NOT EXISTS presence_by_time ON presence (seen)",
    "CREATE INDEX IF NOT EXISTS leagues_by_tier ON leagues (tier, round)",
    "CREATE INDEX IF NOT EXISTS game_versions ON games (id, version)",
    // In the table, the summaries lie behind long games.
    "CREATE INDEX IF NOT EXISTS game_summaries ON games (id, summary)",
    "CREATE INDEX IF NOT EXISTS seats_by_time ON seats (user, latest)",
    "CREATE INDEX IF NOT EXISTS favorites_by_other ON favorites (other, user)",
    "CREATE INDEX IF NOT EXISTS seats_by_game ON seats (game_id, user, done)",
    "CREATE INDEX IF NOT EXISTS open_seats ON seats (user, game_id) WHERE NOT done",
    "CREATE INDEX IF NOT EXISTS plays_by_user ON recent_plays (user, duel, id, time)",
    "CREATE INDEX IF NOT EXISTS boxes_by_user ON prize_boxes (user, key)",
    "CREATE INDEX IF NOT EXISTS packs_by_user ON card_packs (user, state)",
    "CREATE INDEX IF NOT EXISTS purchases_by_user ON purchases (user, id)",
    "CREATE INDEX IF NOT EXISTS charms_by_user ON charms (user, until)",
    "CREATE INDEX IF NOT EXISTS arena_games_by_user ON arena_games (user, room)",
    "CREATE INDEX IF NOT EXISTS arena_games_by_room ON arena_games (room, user)",
    "CREATE INDEX IF NOT EXISTS tournaments_by_room ON tournaments (room, ended)",
    "CREATE INDEX IF NOT EXISTS tournaments_by_end ON tournaments (ended)",
    "CREATE INDEX IF NOT EXISTS tallies_by_day ON tallies (user, day)",
    "CREATE INDEX IF NOT EXISTS errands_by_time ON errands (due)",
    "CREATE INDEX IF NOT EXISTS answers_by_day ON answers (day)",
    "CREATE INDEX IF NOT EXISTS answers_by_session ON answers (session, time)",
};

// Changes to tables that players already have. New columns are added automatically, before the first step
// runs. Add a step for a new column all the same, if only "SELECT 1": it tells an older program that the file
// is too new for it. A new field of a stored record also needs a step, because an older program would save
// the record without it. It needs none if the loss does no harm. Add steps at the end only, and never change
// or remove one.
static constexpr const char* UpgradeSteps[] = {
    "CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, user INTEGER, device TEXT, UNIQUE (user, device))",
    "INSERT INTO sessions SELECT token, id, ifnull(device, '') FROM accounts",
    "CREATE TABLE new_accounts (id INTEGER PRIMARY KEY, device TEXT, profile BLOB)",
    "INSERT INTO new_accounts SELECT id, device, profile FROM accounts",
    "DROP TABLE accounts",
    "ALTER TABLE new_accounts RENAME TO accounts",
    "UPDATE seats SET latest = (SELECT rowid FROM games WHERE id = game_id)",
    // Some charms had a duration in this column, a hundred years at most. Now it is always a date.
    "UPDATE charms SET until = until + 621355968000000000 + unixepoch() * 10000000 WHERE until < 31536000000000000",
    "SELECT 1",  // for arena_games.stars
    // Each adventure lasted a week. Their keys count the weeks from Thursday, 6 January 2000.
    "UPDATE journeys SET ends = (730124 + 7 * (replace(key, 'adventure-', '') + 1)) * 864000000000",
    // Three album coins buy a random tile. A player who already had it used to get 5 master coins, and now
    // gets 1. The other 4 are paid in advance, for the album coins that players have.
    ("INSERT INTO possessions SELECT user, 'CollectionsMasterCoin', sum(min(count, 999) / 3 * 4) FROM possessions "
     "WHERE key GLOB 'ThemedCoin.*' AND count > 2 GROUP BY user ON CONFLICT DO UPDATE SET count = min(ifnull(count, 0) + excluded.count, 2147483647)"),
    // For passwords.rounds
    "SELECT 1",
    // In the arena Marathon, a room began every 6 hours, and now every 5 hours. So the current one gets its new
    // number. The first one began 263017 hours after 1970.
    "UPDATE arena_games SET room = '4-' || ((unixepoch() / 3600 - 263017) / 5) WHERE room = '4-' || ((unixepoch() / 3600 - 263017) / 6)",
};

// Makes an index of all parts of names, for the search for players. It exists in memory only: making it takes
// 2 seconds for a million players.
static constexpr const char* NameSearchStatements[] = {
    "PRAGMA temp_store = MEMORY",
    "CREATE VIRTUAL TABLE temp.names USING fts5 (name, tokenize = 'trigram case_sensitive 1')",
    "INSERT INTO names (rowid, name) SELECT id, name FROM accounts INDEXED BY accounts_in_outline WHERE name IS NOT NULL ORDER BY id",
    "CREATE TEMP TRIGGER note_name AFTER UPDATE OF name ON main.accounts WHEN new.name IS NOT old.name BEGIN INSERT OR REPLACE INTO names (rowid, name) VALUES (new.id, new.name); END",
};

int Database::LatestVersion() {
    return int(std::size(UpgradeSteps));
}

Database::Database(const fs::path& file) : SqliteFile(file) {
    // A client keeps each move that the server has confirmed, so the server must not lose it in a power cut.
    Run("PRAGMA synchronous = FULL");
    // 64 MB. With SQLite's default of 2 MB, a long list would read the same pages of a large file repeatedly.
    Run("PRAGMA cache_size = -65536");
    UpgradeDatabase(*this, Tables, UpgradeSteps);
    {
        // A single transaction for all of them, because each one waits for the disk at its end.
        Transaction transaction(*this);
        for (auto* index : Indexes) Run(index);
        EventTables::CreateTables(*this);
        transaction.Commit();
    }
    try {
        for (auto* statement : NameSearchStatements) Run(statement);
    } catch (const IoError&) {
        // The index accounts_in_outline may be damaged although its table is intact.
        Run("REINDEX accounts_in_outline");
        Run("DROP TABLE IF EXISTS temp.names");
        for (auto* statement : NameSearchStatements) Run(statement);
    }
}

void ChangeSeparately(SqliteFile& database, const LogDimensions& record, const std::function<void()>& change,
    Log::Where where) {
    SqliteFile::Transaction transaction(database);
    try {
        change();
        transaction.Commit();
    } catch (const IoError&) {
        throw;
    } catch (const std::exception& broken) {
        Log::Error(broken, record, where);
    }
}

// Adds the columns that the tables have gained since the file was created.
static void AddColumns(SqliteFile& file, std::span<const char* const> tables) {
    // Names are compared in lower case. A damaged bit can turn a letter into a capital, and for SQLite it is
    // still the same name.
    static constexpr const char* ListColumns =
        "SELECT lower(t.name), lower(c.name), c.type, ifnull(' DEFAULT ' || c.dflt_value, '') "
        "FROM pragma_table_list t, pragma_table_info(t.name) c WHERE t.schema = 'main' AND t.type = 'table'";
    SqliteFile latest(":memory:");
    for (auto* table : tables) latest.Run(table);
    std::set<std::pair<Text, Text>> existingColumns;
    for (auto& column : file.Run(ListColumns)) {
        existingColumns.emplace(column[0].ToText(), column[1].ToText());
    }
    for (auto& column : latest.Run(ListColumns)) {
        const Text table = column[0].ToText();
        const Text name = column[1].ToText();
        if (!existingColumns.contains({table, name})) {
            file.Run(Concat("ALTER TABLE ", table, " ADD ", name, ' ', column[2].ToText(), column[3].ToText())
                    .c_str());
        }
    }
}

void UpgradeDatabase(
    SqliteFile& file, std::span<const char* const> tables, std::span<const char* const> steps) {
    const bool isNew = file.Run("SELECT 1 FROM sqlite_schema LIMIT 1").empty();
    const size_t seenSteps = isNew ? steps.size() : file.Run("PRAGMA user_version")[0][0].To<size_t>();
    if (seenSteps > steps.size()) throw IoError(PlayedByNewerProgram);
    if (seenSteps < steps.size()) {
        Log::Warn(
            "The database is being upgraded", {{"steps_before", seenSteps}, {"steps_after", steps.size()}});
    }
    SqliteFile::Transaction transaction(file);
    auto completeTables = [&] {
        for (auto* table : tables) file.Run(table);
        if (!isNew) AddColumns(file, tables);
    };
    completeTables();
    for (auto* step : steps.subspan(seenSteps)) file.Run(step);
    // A step may have replaced a table by one without the latest columns.
    if (seenSteps < steps.size()) completeTables();
    // The version is stored in two places. If they differ, the disk has damaged one of them, and
    // database_repair.cpp finds out which.
    for (auto* place : {"user_version", "application_id"}) {
        file.Run(Concat("PRAGMA ", place, " = ", steps.size()).c_str());
    }
    transaction.Commit();
}

}
