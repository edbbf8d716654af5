#include "server/core/database.h"

#include "rules/triggers/event_tables.h"
#include "server/api/server_process.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// A record is kept as the bytes that travel. What statements look for has a column of its own beside it.
static constexpr const char* tables[] = {
    // the name in small letters
    "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, device TEXT, profile BLOB, brief BLOB, name TEXT, hides INTEGER, created INTEGER, average INTEGER)",
    "CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, user INTEGER, device TEXT, UNIQUE (user, device))",
    "CREATE TABLE IF NOT EXISTS identities (provider INTEGER, secret TEXT, user INTEGER, PRIMARY KEY (provider, secret)) WITHOUT ROWID",
    // who was signed in there last
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",
    // who began without this server
    "CREATE TABLE IF NOT EXISTS guests (guest TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",
    // that it has given
    "CREATE TABLE IF NOT EXISTS recovery_codes (user INTEGER PRIMARY KEY, code TEXT UNIQUE, session TEXT)",
    "CREATE TABLE IF NOT EXISTS passwords (user INTEGER PRIMARY KEY, email TEXT UNIQUE, salt TEXT, digest BLOB)",
    "CREATE TABLE IF NOT EXISTS leagues (user INTEGER PRIMARY KEY, round INTEGER, tier INTEGER DEFAULT 0, rivals INTEGER DEFAULT 0, least, most)",
    "CREATE TABLE IF NOT EXISTS accepted_terms (user INTEGER PRIMARY KEY, version INTEGER)",
    "CREATE TABLE IF NOT EXISTS possessions (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS purchases (proof TEXT PRIMARY KEY, user INTEGER, id TEXT, granted BLOB, seen INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS purchase_limits (user INTEGER, listing TEXT, count INTEGER, until INTEGER, PRIMARY KEY (user, listing))",
    "CREATE TABLE IF NOT EXISTS client_actions (user INTEGER, id TEXT, PRIMARY KEY (user, id)) WITHOUT ROWID",
    // that event's
    "CREATE TABLE IF NOT EXISTS prize_boxes (id TEXT PRIMARY KEY, user INTEGER, key TEXT, contents BLOB, granted INTEGER, medals TEXT)",
    // offered
    "CREATE TABLE IF NOT EXISTS box_videos (user INTEGER, day INTEGER, count INTEGER, PRIMARY KEY (user, day)) WITHOUT ROWID",
    // whose stars a league adds to
    "CREATE TABLE IF NOT EXISTS league_boxes (id TEXT PRIMARY KEY) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS card_packs (id TEXT PRIMARY KEY, user INTEGER, key TEXT, state INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS album_claims (user INTEGER, album TEXT, book TEXT, PRIMARY KEY (user, album, book)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS master_draws (user INTEGER PRIMARY KEY, draw BLOB)",
    "CREATE TABLE IF NOT EXISTS awarded_games (id TEXT PRIMARY KEY) WITHOUT ROWID",
    // metagame objects
    "CREATE TABLE IF NOT EXISTS earned (user INTEGER, key TEXT, time INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS charms (id INTEGER PRIMARY KEY AUTOINCREMENT, user INTEGER, variant TEXT, active INTEGER, until INTEGER)",
    "CREATE TABLE IF NOT EXISTS loot_states (user INTEGER PRIMARY KEY, state BLOB)",
    "CREATE TABLE IF NOT EXISTS opponent_stats (user INTEGER PRIMARY KEY, stats BLOB)",
    "CREATE TABLE IF NOT EXISTS head_to_head (user INTEGER, other INTEGER, stats BLOB, words INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS recent_plays (id INTEGER PRIMARY KEY, user INTEGER, time INTEGER, play BLOB, duel INTEGER DEFAULT 0)",
    // who is counted next; null once all are
    "CREATE TABLE IF NOT EXISTS place_counts (id INTEGER PRIMARY KEY, begun INTEGER, next INTEGER)",
    "CREATE TABLE IF NOT EXISTS places (count INTEGER, figure TEXT, value INTEGER, players INTEGER, PRIMARY KEY (count, figure, value)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS boosted_levels (user INTEGER, level INTEGER, PRIMARY KEY (user, level)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS favorites (user INTEGER, other INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS invitations (code TEXT PRIMARY KEY, user INTEGER, channel TEXT, UNIQUE (user, channel)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS invited (user INTEGER PRIMARY KEY, inviter INTEGER)",  // who has come by one
    "CREATE TABLE IF NOT EXISTS match_days (user INTEGER, day INTEGER, other INTEGER, game TEXT, won DEFAULT 0, PRIMARY KEY (user, day)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS phones (user INTEGER PRIMARY KEY, number TEXT, code TEXT, due INTEGER, verified DEFAULT 0, country TEXT)",
    "CREATE TABLE IF NOT EXISTS contacts (user INTEGER, number TEXT, PRIMARY KEY (user, number)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_members (room TEXT, user INTEGER, role INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_edits (room TEXT PRIMARY KEY, name TEXT, description TEXT)",
    // that their leaders have sent
    "CREATE TABLE IF NOT EXISTS room_pictures (room TEXT PRIMARY KEY, address TEXT)",
    "CREATE TABLE IF NOT EXISTS room_days (room TEXT, user INTEGER, next INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_scores (room TEXT, week INTEGER, user INTEGER, points, wins, PRIMARY KEY (room, week, user))",
    "CREATE TABLE IF NOT EXISTS tournaments (id TEXT PRIMARY KEY, room TEXT, status INTEGER, ended INTEGER, state BLOB)",
    "CREATE TABLE IF NOT EXISTS chat_marks (user INTEGER, mark TEXT, other, PRIMARY KEY (user, mark, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS chat_messages (room TEXT, time INTEGER, sender INTEGER, type TEXT, text TEXT, hidden, PRIMARY KEY (room, time))",
    "CREATE TABLE IF NOT EXISTS reports (user INTEGER, other INTEGER, time INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    // in ticks
    "CREATE TABLE IF NOT EXISTS presence (user INTEGER PRIMARY KEY, seen INTEGER, returned INTEGER, hidden INTEGER)",
    // of one that has ended; else empty
    "CREATE TABLE IF NOT EXISTS games (id TEXT PRIMARY KEY, version INTEGER, game BLOB, summary BLOB)",
    "CREATE TABLE IF NOT EXISTS ladder_climbs (user INTEGER, key TEXT, kind TEXT, state BLOB, closed DEFAULT 0, PRIMARY KEY (user, key))",
    "CREATE TABLE IF NOT EXISTS puzzles (id TEXT PRIMARY KEY, user INTEGER, game BLOB)",
    // in ticks
    "CREATE TABLE IF NOT EXISTS journeys (user INTEGER, key TEXT, state BLOB, ends INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS hearts (user INTEGER PRIMARY KEY, due INTEGER)",  // in ticks
    "CREATE TABLE IF NOT EXISTS puzzle_languages (user INTEGER PRIMARY KEY, language INTEGER)",
    "CREATE TABLE IF NOT EXISTS calendars (user INTEGER, key TEXT, state BLOB, settled DEFAULT 0, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS showdowns (user INTEGER PRIMARY KEY, entrant BLOB)",
    // latest: the game's rowid
    "CREATE TABLE IF NOT EXISTS seats (user INTEGER, game_id TEXT, done INTEGER DEFAULT 0, latest INTEGER, PRIMARY KEY (user, game_id)) WITHOUT ROWID",
    // of games with clocks that run; in ticks
    "CREATE TABLE IF NOT EXISTS deadlines (game_id TEXT PRIMARY KEY, due INTEGER)",
    // of residents
    "CREATE TABLE IF NOT EXISTS errands (due INTEGER, user INTEGER, method INTEGER, route TEXT, body BLOB, tried INTEGER DEFAULT 0, PRIMARY KEY (user, route, body))",
    "CREATE TABLE IF NOT EXISTS live_matches (id TEXT PRIMARY KEY, game_id TEXT UNIQUE, inviter, invited, rematch, until INTEGER, accepted DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS live_seekers (user INTEGER PRIMARY KEY, language INTEGER, since INTEGER, game_id TEXT)",
    "CREATE TABLE IF NOT EXISTS tallies (user INTEGER, key TEXT, day INTEGER, count INTEGER, PRIMARY KEY (user, key, day)) WITHOUT ROWID",
    // of all days
    "CREATE TABLE IF NOT EXISTS counted (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS challenges (user INTEGER, id TEXT, acknowledged DEFAULT 0, dismissed DEFAULT 0, extended DEFAULT 0, PRIMARY KEY (user, id))",
    "CREATE TABLE IF NOT EXISTS arena_games (game_id TEXT UNIQUE, user INTEGER, room TEXT, due INTEGER, score DEFAULT 0, state DEFAULT 0, paid TEXT DEFAULT '', price INTEGER DEFAULT 0, entered INTEGER DEFAULT 0, level INTEGER DEFAULT 1, stars INTEGER)",
    "CREATE TABLE IF NOT EXISTS inbox (number INTEGER PRIMARY KEY, user INTEGER, id TEXT, claimed DEFAULT 0, entry BLOB, UNIQUE (user, id))",
    "CREATE TABLE IF NOT EXISTS feature_stats (user INTEGER, feature INTEGER, stats BLOB, PRIMARY KEY (user, feature))",
    "CREATE TABLE IF NOT EXISTS feature_actions (user INTEGER, feature INTEGER, PRIMARY KEY (user, feature)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS answers (signature TEXT PRIMARY KEY, answer BLOB, day INTEGER DEFAULT (unixepoch() / 86400), session TEXT, time INTEGER)",
};

// Each way to look for something has an index. Without one, a request would read the rows of all players.
static constexpr const char* indexes[] = {
    "CREATE INDEX IF NOT EXISTS accounts_by_name ON accounts (name)",
    // which stand behind long profiles
    "CREATE INDEX IF NOT EXISTS accounts_in_outline ON accounts (id, name, hides, created, average)",
    "CREATE INDEX IF NOT EXISTS accounts_by_device ON accounts (device)",
    "CREATE INDEX IF NOT EXISTS devices_by_user ON devices (user)",
    "CREATE INDEX IF NOT EXISTS guests_by_user ON guests (user)",
    "CREATE INDEX IF NOT EXISTS identities_by_user ON identities (user)",
    "CREATE INDEX IF NOT EXISTS phones_by_number ON phones (number)",
    "CREATE INDEX IF NOT EXISTS presence_by_time ON presence (seen)",
    "CREATE INDEX IF NOT EXISTS leagues_by_tier ON leagues (tier, round)",
    "CREATE INDEX IF NOT EXISTS game_versions ON games (id, version)",
    "CREATE INDEX IF NOT EXISTS game_summaries ON games (id, summary)",  // which stand behind long games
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

// Changes to tables that players already have. New columns come by themselves, before the first step runs. Add a step with a new column
// all the same, if only "SELECT 1": then an older program sees that the file is too new for it, and says so.
// Entries are added at the end; none is ever changed or taken out.
static constexpr const char* steps[] = {
    "CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, user INTEGER, device TEXT, UNIQUE (user, device))",
    "INSERT INTO sessions SELECT token, id, ifnull(device, '') FROM accounts",
    "CREATE TABLE new_accounts (id INTEGER PRIMARY KEY, device TEXT, profile BLOB)",
    "INSERT INTO new_accounts SELECT id, device, profile FROM accounts",
    "DROP TABLE accounts",
    "ALTER TABLE new_accounts RENAME TO accounts",
    "UPDATE seats SET latest = (SELECT rowid FROM games WHERE id = game_id)",
    // Of some it said only how long they last, up to a hundred years: now it is a date.
    "UPDATE charms SET until = until + 621355968000000000 + unixepoch() * 10000000 WHERE until < 31536000000000000",
    "SELECT 1",  // arena_games.stars
    // Each adventure lasted a week, counted from Thursday, 6 January 2000.
    "UPDATE journeys SET ends = (730124 + 7 * (replace(key, 'adventure-', '') + 1)) * 864000000000",
    // Three album coins drew a tile that paid 5 master coins if one had it already. Now it pays 1, and the rest is paid in advance.
    ("INSERT INTO possessions SELECT user, 'CollectionsMasterCoin', sum(min(count, 999) / 3 * 4) FROM possessions "
     "WHERE key GLOB 'ThemedCoin.*' AND count > 2 GROUP BY user ON CONFLICT DO UPDATE SET count = min(ifnull(count, 0) + excluded.count, 2147483647)"),
};

// Parts of names, by which players are searched for. They aren't kept: to note them anew takes 2 seconds for a million players.
static constexpr const char* partsOfNames[] = {
    "PRAGMA temp_store = MEMORY",
    "CREATE VIRTUAL TABLE temp.names USING fts5 (name, tokenize = 'trigram case_sensitive 1')",
    "INSERT INTO names (rowid, name) SELECT id, name FROM accounts INDEXED BY accounts_in_outline WHERE name IS NOT NULL ORDER BY id",
    "CREATE TEMP TRIGGER note_name AFTER UPDATE OF name ON main.accounts WHEN new.name IS NOT old.name BEGIN INSERT OR REPLACE INTO names (rowid, name) VALUES (new.id, new.name); END",
};

int Database::Version() {
    return int(std::size(steps));
}

Database::Database(const fs::path& file) : SqliteFile(file) {
    // a client never forgets a move that was answered, so the server must not either
    Run("PRAGMA synchronous = FULL");
    // KB: with SQLite's 2 MB a long list reads each page of a large file anew
    Run("PRAGMA cache_size = -65536");
    Upgrade(*this, tables, steps);
    {
        Change change(*this);  // one change for all of them: the disk is waited for at the end of each change
        for (auto* index : indexes) Run(index);
        EventTables::Create(*this);
        change.Keep();
    }
    try {
        for (auto* statement : partsOfNames) Run(statement);
    } catch (const IoError&) {  // the index may be damaged though its table is whole
        Run("REINDEX accounts_in_outline");
        Run("DROP TABLE IF EXISTS temp.names");
        for (auto* statement : partsOfNames) Run(statement);
    }
}

// Those that a table has got since the file was made.
static void AddColumns(SqliteFile& file, std::span<const char* const> tables) {
    // In small letters: a damaged bit can make a letter a capital, and for SQLite it is still the same name.
    static constexpr const char* all =
        "SELECT lower(t.name), lower(c.name), c.type, ifnull(' DEFAULT ' || c.dflt_value, '') "
        "FROM pragma_table_list t, pragma_table_info(t.name) c WHERE t.schema = 'main' AND t.type = 'table'";
    SqliteFile fresh(":memory:");
    for (auto* table : tables) fresh.Run(table);
    std::set<std::pair<Text, Text>> known;
    for (auto& column : file.Run(all)) known.emplace(column[0].ToText(), column[1].ToText());
    for (auto& column : fresh.Run(all)) {
        const Text table = column[0].ToText(), name = column[1].ToText();
        if (!known.contains({table, name})) {
            file.Run(Concat("ALTER TABLE ", table, " ADD ", name, ' ', column[2].ToText(), column[3].ToText())
                    .c_str());
        }
    }
}

void Upgrade(SqliteFile& file, std::span<const char* const> tables, std::span<const char* const> steps) {
    const bool isNew = file.Run("SELECT 1 FROM sqlite_schema LIMIT 1").empty();
    const size_t seen = isNew ? steps.size() : file.Run("PRAGMA user_version")[0][0].To<size_t>();
    if (seen > steps.size()) throw IoError(PlayedByNewerProgram);
    SqliteFile::Change change(file);
    auto complete = [&] {
        for (auto* table : tables) file.Run(table);
        if (!isNew) AddColumns(file, tables);
    };
    complete();
    for (auto* step : steps.subspan(seen)) file.Run(step);
    if (seen < steps.size()) complete();  // a step may have made a table anew
    // In two places: if they differ, the disk has damaged one of them, and a repair finds out which (database_repair.cpp).
    for (auto* place : {"user_version", "application_id"}) {
        file.Run(Concat("PRAGMA ", place, " = ", steps.size()).c_str());
    }
    change.Keep();
}

}
