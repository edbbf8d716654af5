#include "server/core/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <fstream>

#include "base/files.h"
#include "base/strings.h"
#include "platform/foundation/log.h"
#include "rules/triggers/event_tables.h"
#include "server/api/server_process.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Records stand in their bytes; what is looked for has a column of its own.
static constexpr const char* tables[] = {
    "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, device TEXT, profile BLOB, brief BLOB, name TEXT, hides INTEGER, created INTEGER, average INTEGER)",  // the name in small letters
    "CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, user INTEGER, device TEXT, UNIQUE (user, device))",
    "CREATE TABLE IF NOT EXISTS identities (provider INTEGER, secret TEXT, user INTEGER, PRIMARY KEY (provider, secret)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",  // who was signed in there last
    "CREATE TABLE IF NOT EXISTS guests (guest TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",  // who began without this server
    "CREATE TABLE IF NOT EXISTS recovery_codes (user INTEGER PRIMARY KEY, code TEXT UNIQUE, session TEXT)",  // that it has given
    "CREATE TABLE IF NOT EXISTS passwords (user INTEGER PRIMARY KEY, email TEXT UNIQUE, salt TEXT, digest BLOB)",
    "CREATE TABLE IF NOT EXISTS leagues (user INTEGER PRIMARY KEY, round INTEGER, tier INTEGER DEFAULT 0, rivals INTEGER DEFAULT 0, least, most)",
    "CREATE TABLE IF NOT EXISTS accepted_terms (user INTEGER PRIMARY KEY, version INTEGER)",
    "CREATE TABLE IF NOT EXISTS possessions (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS purchases (proof TEXT PRIMARY KEY, user INTEGER, id TEXT, granted BLOB, seen INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS purchase_limits (user INTEGER, listing TEXT, count INTEGER, until INTEGER, PRIMARY KEY (user, listing))",
    "CREATE TABLE IF NOT EXISTS client_actions (user INTEGER, id TEXT, PRIMARY KEY (user, id)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS prize_boxes (id TEXT PRIMARY KEY, user INTEGER, key TEXT, contents BLOB, granted INTEGER, medals TEXT)",  // that event's
    "CREATE TABLE IF NOT EXISTS box_videos (user INTEGER, day INTEGER, count INTEGER, PRIMARY KEY (user, day)) WITHOUT ROWID",  // offered
    "CREATE TABLE IF NOT EXISTS league_boxes (id TEXT PRIMARY KEY) WITHOUT ROWID",  // whose stars a league adds to
    "CREATE TABLE IF NOT EXISTS card_packs (id TEXT PRIMARY KEY, user INTEGER, key TEXT, state INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS album_claims (user INTEGER, album TEXT, book TEXT, PRIMARY KEY (user, album, book)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS master_draws (user INTEGER PRIMARY KEY, draw BLOB)",
    "CREATE TABLE IF NOT EXISTS awarded_games (id TEXT PRIMARY KEY) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS earned (user INTEGER, key TEXT, time INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",  // metagame objects
    "CREATE TABLE IF NOT EXISTS charms (id INTEGER PRIMARY KEY AUTOINCREMENT, user INTEGER, variant TEXT, active INTEGER, until INTEGER)",
    "CREATE TABLE IF NOT EXISTS loot_states (user INTEGER PRIMARY KEY, state BLOB)",
    "CREATE TABLE IF NOT EXISTS opponent_stats (user INTEGER PRIMARY KEY, stats BLOB)",
    "CREATE TABLE IF NOT EXISTS head_to_head (user INTEGER, other INTEGER, stats BLOB, words INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS recent_plays (id INTEGER PRIMARY KEY, user INTEGER, time INTEGER, play BLOB, duel INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS place_counts (id INTEGER PRIMARY KEY, begun INTEGER, next INTEGER)",  // who is counted next; null once all are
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
    "CREATE TABLE IF NOT EXISTS room_pictures (room TEXT PRIMARY KEY, address TEXT)",  // that their leaders have sent
    "CREATE TABLE IF NOT EXISTS room_days (room TEXT, user INTEGER, next INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_scores (room TEXT, week INTEGER, user INTEGER, points, wins, PRIMARY KEY (room, week, user))",
    "CREATE TABLE IF NOT EXISTS tournaments (id TEXT PRIMARY KEY, room TEXT, status INTEGER, ended INTEGER, state BLOB)",
    "CREATE TABLE IF NOT EXISTS chat_marks (user INTEGER, mark TEXT, other, PRIMARY KEY (user, mark, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS chat_messages (room TEXT, time INTEGER, sender INTEGER, type TEXT, text TEXT, hidden, PRIMARY KEY (room, time))",
    "CREATE TABLE IF NOT EXISTS reports (user INTEGER, other INTEGER, time INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS presence (user INTEGER PRIMARY KEY, seen INTEGER, returned INTEGER, hidden INTEGER)",  // in ticks
    "CREATE TABLE IF NOT EXISTS games (id TEXT PRIMARY KEY, version INTEGER, game BLOB, summary BLOB)",  // of one that has ended; else empty
    "CREATE TABLE IF NOT EXISTS ladder_climbs (user INTEGER, key TEXT, kind TEXT, state BLOB, closed DEFAULT 0, PRIMARY KEY (user, key))",
    "CREATE TABLE IF NOT EXISTS puzzles (id TEXT PRIMARY KEY, user INTEGER, game BLOB)",
    "CREATE TABLE IF NOT EXISTS journeys (user INTEGER, key TEXT, state BLOB, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS hearts (user INTEGER PRIMARY KEY, due INTEGER)",  // in ticks
    "CREATE TABLE IF NOT EXISTS puzzle_languages (user INTEGER PRIMARY KEY, language INTEGER)",
    "CREATE TABLE IF NOT EXISTS calendars (user INTEGER, key TEXT, state BLOB, settled DEFAULT 0, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS showdowns (user INTEGER PRIMARY KEY, entrant BLOB)",
    "CREATE TABLE IF NOT EXISTS seats (user INTEGER, game_id TEXT, done INTEGER DEFAULT 0, latest INTEGER, PRIMARY KEY (user, game_id)) WITHOUT ROWID",  // latest: the game's rowid
    "CREATE TABLE IF NOT EXISTS deadlines (game_id TEXT PRIMARY KEY, due INTEGER)",  // of games with clocks that run; in ticks
    "CREATE TABLE IF NOT EXISTS errands (due INTEGER, user INTEGER, method INTEGER, route TEXT, body BLOB, tried INTEGER DEFAULT 0, PRIMARY KEY (user, route, body))",  // of residents
    "CREATE TABLE IF NOT EXISTS live_matches (id TEXT PRIMARY KEY, game_id TEXT UNIQUE, inviter, invited, rematch, until INTEGER, accepted DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS live_seekers (user INTEGER PRIMARY KEY, language INTEGER, since INTEGER, game_id TEXT)",
    "CREATE TABLE IF NOT EXISTS tallies (user INTEGER, key TEXT, day INTEGER, count INTEGER, PRIMARY KEY (user, key, day)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS counted (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",  // of all days
    "CREATE TABLE IF NOT EXISTS challenges (user INTEGER, id TEXT, acknowledged DEFAULT 0, dismissed DEFAULT 0, extended DEFAULT 0, PRIMARY KEY (user, id))",
    "CREATE TABLE IF NOT EXISTS arena_games (game_id TEXT UNIQUE, user INTEGER, room TEXT, due INTEGER, score DEFAULT 0, state DEFAULT 0, paid TEXT DEFAULT '', price INTEGER DEFAULT 0, entered INTEGER DEFAULT 0, level INTEGER DEFAULT 1)",
    "CREATE TABLE IF NOT EXISTS inbox (number INTEGER PRIMARY KEY, user INTEGER, id TEXT, claimed DEFAULT 0, entry BLOB, UNIQUE (user, id))",
    "CREATE TABLE IF NOT EXISTS feature_stats (user INTEGER, feature INTEGER, stats BLOB, PRIMARY KEY (user, feature))",
    "CREATE TABLE IF NOT EXISTS feature_actions (user INTEGER, feature INTEGER, PRIMARY KEY (user, feature)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS answers (signature TEXT PRIMARY KEY, answer BLOB, day INTEGER DEFAULT (unixepoch() / 86400), session TEXT, time INTEGER)",
};

// No request may walk through what other players have: each way to look for something has one.
static constexpr const char* indexes[] = {
    "CREATE INDEX IF NOT EXISTS accounts_by_name ON accounts (name)",
    "CREATE INDEX IF NOT EXISTS accounts_in_outline ON accounts (id, name, hides, created, average)",  // which stand behind long profiles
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

// What has changed in tables that players have by now. New columns are there when a step runs, whichever version the file is from;
// add a step with them all the same, if only "SELECT 1": an older program then says that it is older, in place of failing at them.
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
};

// Parts of names, by which players are searched for. They aren't kept: to note them anew takes 2 seconds for a million players.
static constexpr const char* partsOfNames[] = {
    "PRAGMA temp_store = MEMORY",
    "CREATE VIRTUAL TABLE temp.names USING fts5 (name, tokenize = 'trigram case_sensitive 1')",
    "INSERT INTO names (rowid, name) SELECT id, name FROM accounts INDEXED BY accounts_in_outline WHERE name IS NOT NULL ORDER BY id",
    "CREATE TEMP TRIGGER note_name AFTER UPDATE OF name ON main.accounts WHEN new.name IS NOT old.name BEGIN INSERT OR REPLACE INTO names (rowid, name) VALUES (new.id, new.name); END",
};

Database::Database(const fs::path& file) : SqliteFile(file) {
    Run("PRAGMA synchronous = FULL");  // a client never forgets a move that was answered, so the server must not either
    Run("PRAGMA cache_size = -65536");  // KB: with SQLite's 2 MB a long list reads each page of a large file anew
    Upgrade(*this, tables, steps);
    {
        Change change(*this);  // or a new player would wait for the disk thirty times
        for (auto* index : indexes) Run(index);
        EventTables::Create(*this);
        change.Keep();
    }
    try {
        for (auto* statement : partsOfNames) Run(statement);
    } catch (const IoError&) {  // what follows from a table may be damaged though that is not
        Run("REINDEX accounts_in_outline");
        Run("DROP TABLE IF EXISTS temp.names");
        for (auto* statement : partsOfNames) Run(statement);
    }
}

// Those that a table has got since the file was made.
static void AddColumns(SqliteFile& file, std::span<const char* const> tables) {
    // In small letters: one damaged bit makes a capital of one, and SQLite takes both for the same.
    static constexpr const char* all = "SELECT lower(t.name), lower(c.name), c.type, ifnull(' DEFAULT ' || c.dflt_value, '') "
                                       "FROM pragma_table_list t, pragma_table_info(t.name) c WHERE t.schema = 'main' AND t.type = 'table'";
    SqliteFile fresh(":memory:");
    for (auto* table : tables) fresh.Run(table);
    std::set<std::pair<Text, Text>> known;
    for (auto& column : file.Run(all)) known.emplace(column[0].ToText(), column[1].ToText());
    for (auto& column : fresh.Run(all)) {
        const Text table = column[0].ToText(), name = column[1].ToText();
        if (!known.contains({table, name})) file.Run(Concat("ALTER TABLE ", table, " ADD ", name, ' ', column[2].ToText(), column[3].ToText()).c_str());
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
    // Twice: where the two differ, the disk has damaged one.
    for (auto* place : {"user_version", "application_id"}) file.Run(Concat("PRAGMA ", place, " = ", steps.size()).c_str());
    change.Keep();
}

// ---- Copies ----

static fs::path CopyOf(const fs::path& file) { return file.string() + ".copy"; }

// A table's first page may lead to others, and never to none. One bit makes that of an empty one: SQLite's checks pass over it, and
// whoever writes there fails.
static bool LeadsNowhere(sqlite3* opened) {
    std::vector<sqlite3_int64> places;
    auto note = [](void* to, int, char** values, char**) {
        static_cast<decltype(places)*>(to)->push_back(std::atoll(values[0]));
        return 0;
    };
    sqlite3_exec(opened, "SELECT (rootpage - 1) * page_size FROM sqlite_schema, pragma_page_size WHERE rootpage > 1", note, &places, nullptr);
    // By SQLite's own descriptor: a process that closes another one of the file loses all its locks there.
    sqlite3_file* pages = nullptr;
    sqlite3_file_control(opened, "main", SQLITE_FCNTL_FILE_POINTER, &pages);
    return pages && pages->pMethods && std::ranges::any_of(places, [&](auto place) {
        char head[12] = {};
        pages->pMethods->xRead(pages, head, sizeof head, place);
        return (head[0] == 2 || head[0] == 5) && std::string_view(head + 8, 4) == std::string_view("\0\0\0", 4);
    });
}

// Only what the file itself says: a full disk or a missing right is no damage.
static bool FailsCheck(const fs::path& file, const char* check) {
    if (!fs::exists(file)) return false;
    sqlite3* opened = nullptr;
    sqlite3_open(file.c_str(), &opened);
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> closing(opened, sqlite3_close);
    bool isGood = true;
    auto note = [](void* good, int, char** values, char**) {
        *static_cast<bool*>(good) = std::string_view(values[0]) == "ok";
        return 0;
    };
    const int result = sqlite3_exec(opened, check, note, &isGood, nullptr);
    const bool isLocked = sqlite3_db_readonly(opened, "main") == 1 && access(file.c_str(), W_OK) == 0;  // by what its head says of its form
    return !isGood || isLocked || LeadsNowhere(opened) || result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

bool IsDamaged(const fs::path& file) { return FailsCheck(file, "PRAGMA quick_check(1)"); }

// Damage may also leave a file without a trace of anybody.
static bool HasAccounts(const fs::path& file) {
    if (!fs::exists(file)) return false;
    SqliteFile opened(file);
    return !opened.Run("SELECT 1 FROM pragma_table_info('accounts')").empty() && !opened.Run("SELECT 1 FROM accounts LIMIT 1").empty();
}

// With its logs: another file of the name would take theirs for its own.
static constexpr const char* Parts[] = {"-wal", "-shm", ""};  // the file itself last: until then it is found again

static void Remove(const fs::path& file) {
    std::error_code missing;
    for (auto* part : Parts) fs::remove(file.string() + part, missing);
}

// A file that is being made: whatever becomes of it, nothing of it is left when this goes.
static auto RemovedAtTheEnd(const fs::path& fresh) {
    Remove(fresh);
    return std::unique_ptr<const fs::path, void (*)(const fs::path*)>(&fresh, [](const fs::path* left) { Remove(*left); });
}

static fs::path Aside(const fs::path& file) { return file.string() + ".damaged"; }

void SetAside(const fs::path& file) {
    if (fs::exists(file)) Remove(Aside(file));  // or an older one's log would be taken for this one's
    std::error_code missing;
    for (auto* part : Parts) fs::rename(file.string() + part, Aside(file).string() + part, missing);
}

// Once it is on the disk it takes the other's place, at once or not at all.
static void Replace(const fs::path& file, const fs::path& fresh) {
    const int written = open(fresh.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isOnDisk = written >= 0 && fsync(written) == 0 && !fs::exists(fresh.string() + "-wal");  // which holds what had no room in it
    if (written >= 0) close(written);
    if (!isOnDisk) throw IoError("The disk does not take " + fresh.string());
    fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write);
    for (auto* log : {"-wal", "-shm"}) fs::remove(file.string() + log);
    fs::rename(fresh, file);
}

// An index that is damaged follows from its table. One after the other: where a row that one of them had lost has come again, that
// one stays as it is, and only what it is for finds too little.
static void MakeIndexesAnew(const fs::path& file) {
    SqliteFile whole(file);
    for (auto& index : whole.Run("SELECT name FROM sqlite_schema WHERE type = 'index'")) try {
        whole.Run(Concat("REINDEX \"", index[0].ToText(), '"').c_str());
    } catch (const IoError& failure) {
        Log::Error(failure);
    }
}

bool OnlyIndexesWereDamaged(const fs::path& file) try {
    MakeIndexesAnew(file);
    return !IsDamaged(file);
} catch (const IoError&) {
    return false;
}

// The rows of a table up to the damage, from the beginning or from the end.
static void TakeRows(SqliteFile& file, const std::string& take, const Text& keys, bool fromEnd) {
    std::string places, plain, order;
    for (auto& key : Split(keys, ",")) {
        const char* comma = places.empty() ? "" : ", ";
        places += Concat(comma, '?', std::ranges::count(places, '?') + 1);
        plain += Concat(comma, '+', key);
        order += Concat(comma, key, fromEnd ? " DESC" : "");
    }
    const std::string beyond = Concat(fromEnd ? ") < (" : ") > (", places, ')');
    const std::string next = Concat(" WHERE (", keys, beyond, " AND (", plain, beyond);  // the latter, or rows in the wrong order would be read for ever
    std::vector<Value> last, passed;
    size_t times = 0;
    for (int most = 1000;;) try {
        const auto rows = file.Run(Concat(take, last.empty() ? "" : next, " ORDER BY ", order, " LIMIT ", most, " RETURNING ", keys).c_str(), last);
        if (rows.empty()) return;
        last.assign(rows.back().begin(), rows.back().end());
        if (last == passed) return;  // a damaged key may lie beyond others that follow it, as a number in place of a text: all would come again
        if (std::has_single_bit(++times)) passed = last;
    } catch (const DiskFullError&) {
        throw;
    } catch (const IoError&) {
        if (std::exchange(most, 1) == 1) return;  // then one by one, up to the row itself
    }
}

// Two tables that lead to one page read each other's rows. Where the check ends early, what it has found by then counts.
static bool AreTablesMixedUp(SqliteFile& file) try {
    return !file.Run("SELECT 1 FROM pragma_quick_check(10000, 'damaged') WHERE quick_check LIKE '%2nd reference%' LIMIT 1").empty();
} catch (const IoError&) {
    return false;
}

// A copy is made at each start. So no file is older than its copy: then its version is what the disk has damaged, and nobody could
// open it. The same holds for one that seems to be a newer program's, which would have noted its version twice.
static void MendVersion(const fs::path& file, const fs::path& copy) try {
    if (!fs::exists(file) || !fs::exists(copy)) return;
    SqliteFile opened(file);
    auto number = [](SqliteFile of, const char* place) { return of.Run(place)[0][0].To<int>(); };
    const int own = number(opened, "PRAGMA user_version"), again = number(opened, "PRAGMA application_id");
    const int before = number(SqliteFile(copy), "PRAGMA user_version"), newest = int(std::size(steps));
    if (before > newest) return;  // there is a newer program, or the copy's own is what is damaged
    if (own < before || (own > newest && before == newest && own != again)) opened.Run(Concat("PRAGMA user_version = ", before).c_str());
} catch (const IoError&) {  // there is more to be mended
}

// One bit can give a table or column another name or type. SQLite finds nothing wrong with that, and what all players had there would
// be gone. Where file and copy differ, this program's own tables tell which of them is right.
static void MendNames(const fs::path& file, const fs::path& copy) try {
    if (!fs::exists(file) || !fs::exists(copy)) return;
    Database today(":memory:");
    today.Run("PRAGMA writable_schema = 1");  // or no table could be read when the description of one is damaged
    today.Run("ATTACH ? AS own", {Text(file.string())});
    today.Run("ATTACH ? AS copy", {Text(copy.string())});
    if (today.Run("PRAGMA own.user_version") != today.Run("PRAGMA copy.user_version")) return;
    today.Run("UPDATE own.sqlite_schema AS damaged SET sql = (SELECT sql FROM copy.sqlite_schema WHERE name = damaged.name) WHERE type = 'table' AND name IN "
              "(SELECT t.name FROM main.sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table' "
              "AND EXISTS (SELECT 1 FROM pragma_table_info(t.name, 'copy') WHERE name = c.name AND type = c.type) "
              "AND NOT EXISTS (SELECT 1 FROM pragma_table_info(t.name, 'own') WHERE name = c.name AND type = c.type))");
} catch (const IoError&) {  // there is more to be mended
}

// Puts right what never changes in a database's first bytes: with another bit there nothing of it could be read.
static void RenewHead(const fs::path& damaged, const fs::path& fresh) {
    static constexpr std::pair<int, int> Lasting[] = {{0, 24}, {44, 4}, {56, 4}};  // its name and form, the form of its tables, of its texts
    std::ifstream from(fresh, std::ios::binary);
    std::fstream to(damaged, std::ios::in | std::ios::out | std::ios::binary);
    for (auto [place, size] : Lasting) {
        char bytes[24];
        from.seekg(place).read(bytes, size);
        to.seekp(place).write(bytes, size);
    }
}

// What was done since the copy was made is still in the damaged file. `fresh`, which was made of the copy, gets all tables that are
// whole, and of others the rows that can be read; only the rest stays as the copy has it. Says whether there is no such rest.
static bool TakeWhatIsWhole(const fs::path& damaged, const fs::path& fresh) try {
    RenewHead(damaged, fresh);
    SqliteFile file(fresh);
    file.Run("PRAGMA writable_schema = 1");  // or no table could be read when the description of one is damaged
    file.Run("ATTACH ? AS damaged", {Text(damaged.string())});
    if (file.Run("PRAGMA main.user_version") != file.Run("PRAGMA damaged.user_version") || AreTablesMixedUp(file)) return false;
    bool areAllWhole = true;
    // Read from the table itself: an index may be what is damaged. The rowid stands last, and so counts, whatever a key column says.
    for (auto& row : file.Run("SELECT name, iif(wr, (SELECT group_concat(name) FROM (SELECT name FROM pragma_table_info(t.name) WHERE pk ORDER BY pk)), 'rowid'), "
                              "iif(wr, '', ', rowid'), (SELECT group_concat(name) FROM pragma_table_info(t.name)), "
                              "iif(wr, 'INDEXED BY ' || (SELECT name FROM pragma_index_list(t.name) WHERE origin = 'pk'), 'NOT INDEXED') "
                              "FROM pragma_table_list t WHERE schema = 'main' AND type = 'table' AND name NOT LIKE 'sqlite_%'")) {
        const Text table = row[0].ToText(), keys = row[1].ToText(), rowid = row[2].ToText(), columns = row[3].ToText(), itself = row[4].ToText();
        const std::string take = Concat("INSERT OR REPLACE INTO main.", table, " (", columns, rowid, ") SELECT *", rowid, " FROM damaged.", table, ' ', itself);
        try {
            const auto state = file.Run(Concat("PRAGMA damaged.quick_check(", table, ')').c_str());
            if (state[0][0].ToText() != "ok") throw IoError(Concat("A table is damaged: ", table));
            SqliteFile::Change change(file);
            if (table != "accounts") file.Run(Concat("DELETE FROM main.", table).c_str());  // nobody ever leaves that: a file without them has lost them
            file.Run(take.c_str());
            change.Keep();
        } catch (const DiskFullError&) {
            throw;
        } catch (const IoError& failure) {
            Log::Error(failure);
            areAllWhole = false;
            for (bool fromEnd : {false, true}) TakeRows(file, take, keys, fromEnd);
        }
    }
    return areAllWhole;
} catch (const DiskFullError&) {
    throw;
} catch (const IoError& failure) {  // not even its head can be read
    Log::Error(failure);
    return false;
}

// A running server has set aside what is newer than the copy. What is older lies there from an earlier time, and knows less.
static bool IsNewer(const fs::path& file, const fs::path& copy) {
    std::error_code missing;
    auto changed = [&](const fs::path& part) { return fs::exists(part) ? fs::last_write_time(part, missing) : fs::file_time_type::min(); };
    return std::max(changed(file), changed(file.string() + "-wal")) > changed(copy);
}

Repair RepairDatabase(const fs::path& file, bool isDamaged, const std::function<void(const fs::path& fresh)>& prepare) {
    const fs::path copy = CopyOf(file), fresh = file.string() + ".new";
    MendVersion(file, copy);
    MendNames(file, copy);
    const bool isThere = fs::exists(file);
    isDamaged = isThere ? isDamaged && !OnlyIndexesWereDamaged(file) : isDamaged || fs::exists(Aside(file));
    if (!isDamaged && HasAccounts(file)) return Repair::NotNeeded;
    const bool isCopyDamaged = IsDamaged(copy), hasCopy = !isCopyDamaged && HasAccounts(copy);
    if (!isDamaged && !isCopyDamaged && !hasCopy) return Repair::NotNeeded;
    const auto leftover = RemovedAtTheEnd(fresh);
    std::error_code refused;
    if (hasCopy && !fs::copy_file(copy, fresh, refused)) throw IoError("No room to restore " + file.string());
    if (!hasCopy) Database empty(fresh);
    const bool isComplete = isDamaged && (isThere || IsNewer(Aside(file), copy)) && TakeWhatIsWhole(isThere ? file : Aside(file), fresh);
    const bool isRestored = HasAccounts(fresh);
    if (isRestored && prepare) prepare(fresh);
    SetAside(file);
    if (isRestored) Replace(file, fresh);
    if (isCopyDamaged) SetAside(copy);
    Log::Error("The database was damaged", {{"file", file.string()}, {"restored", isRestored}});
    return !isRestored ? Repair::Emptied : isComplete ? Repair::Complete : Repair::FromCopy;
}

// A table without rowids lies in the order of its keys. One that is damaged stands in the wrong place and hides others, though all
// are there; SQLite's own checks don't see it. All is read from the table itself, which is the index of its keys: another index may be
// what is damaged.
static void PutRowsInOrder(SqliteFile& file) {
    for (auto& row : file.Run("SELECT t.name, group_concat('a.' || c.name || ' = b.' || c.name, ' AND '), (SELECT name FROM pragma_index_list(t.name) WHERE origin = 'pk') "
                              "FROM pragma_table_list t, pragma_table_info(t.name) c "
                              "WHERE t.schema = 'main' AND t.type = 'table' AND t.wr AND c.pk GROUP BY t.name")) {
        const Text table = row[0].ToText(), itself = Concat(" INDEXED BY ", row[2].ToText());
        auto run = [&](auto... words) { return file.Run(Concat(words...).c_str()); };
        if (run("SELECT 1 FROM ", table, " a", itself, " WHERE NOT EXISTS (SELECT 1 FROM ", table, " b WHERE ", row[1].ToText(), ") LIMIT 1").empty()) continue;
        Log::Error("Some rows stand in the wrong place", {{"table", table}});
        SqliteFile::Change change(file);
        run("CREATE TEMP TABLE all_rows AS SELECT * FROM main.", table, itself);
        run("DELETE FROM main.", table);
        run("INSERT OR IGNORE INTO main.", table, " SELECT * FROM all_rows");
        run("DROP TABLE all_rows");
        change.Keep();
    }
}

// Rows are put in order last: in a table with a damaged page that would drop those that can't be read, and nobody would miss them.
static void MakeWhole(const fs::path& file) {
    if (FailsCheck(file, "PRAGMA integrity_check(1)") && !OnlyIndexesWereDamaged(file) && IsDamaged(file)) {
        throw DamageError("Its copy stays, for a table is damaged in " + file.string());
    }
    SqliteFile whole(file);
    PutRowsInOrder(whole);
}

void CopyDatabase(const fs::path& file, const Mend& mend) {
    const fs::path copy = CopyOf(file), fresh = copy.string() + ".new";
    auto isMendedBy = [&] {
        try {
            return mend && HasAccounts(copy) && mend(fresh, copy);
        } catch (const IoError&) {
            if (!IsDamaged(copy)) throw;
            return false;  // it has nothing to give back
        }
    };
    MakeWhole(file);
    const auto leftover = RemovedAtTheEnd(fresh);
    for (bool isMended = false;; isMended = true) {
        Remove(fresh);
        if (fs::space(file.parent_path()).available < 2 * fs::file_size(file)) throw IoError("No room for a copy of " + file.string());
        {
            SqliteFile whole(file);
            whole.Run("PRAGMA wal_checkpoint");  // what stands in one file can't lose half of itself
            whole.Run("VACUUM INTO ?", {Text(fresh.string())});
        }
        if (!HasAccounts(fresh) && HasAccounts(copy)) throw InvalidOperation("The copy has players, and " + file.string() + " has none: it stays");
        if (isMended || !isMendedBy()) break;
    }
    Replace(copy, fresh);
}

}
