#include "server/core/database.h"

#include "rules/triggers/event_tables.h"

namespace Lexaro::Server {

// Records stand in their bytes; what is looked for has a column of its own.
static constexpr const char* tables[] = {
    "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, device TEXT, token TEXT UNIQUE, profile BLOB)",
    "CREATE TABLE IF NOT EXISTS identities (provider INTEGER, secret TEXT, user INTEGER, PRIMARY KEY (provider, secret)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, user INTEGER) WITHOUT ROWID",  // who was signed in there last
    "CREATE TABLE IF NOT EXISTS recovery_codes (user INTEGER PRIMARY KEY, code TEXT UNIQUE)",
    "CREATE TABLE IF NOT EXISTS leagues (user INTEGER PRIMARY KEY, round INTEGER, tier INTEGER DEFAULT 0, rivals INTEGER DEFAULT 0, least, most)",
    "CREATE TABLE IF NOT EXISTS accepted_terms (user INTEGER PRIMARY KEY, version INTEGER)",
    "CREATE TABLE IF NOT EXISTS possessions (user INTEGER, key TEXT, count INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS purchases (proof TEXT PRIMARY KEY, user INTEGER, id TEXT, granted BLOB, seen INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS purchase_limits (user INTEGER, listing TEXT, count INTEGER, until INTEGER, PRIMARY KEY (user, listing))",
    "CREATE TABLE IF NOT EXISTS prize_boxes (id TEXT PRIMARY KEY, user INTEGER, key TEXT, contents BLOB)",
    "CREATE TABLE IF NOT EXISTS card_packs (id TEXT PRIMARY KEY, user INTEGER, key TEXT, state INTEGER DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS album_claims (user INTEGER, album TEXT, book TEXT, PRIMARY KEY (user, album, book)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS master_draws (user INTEGER PRIMARY KEY, draw BLOB)",
    "CREATE TABLE IF NOT EXISTS awarded_games (id TEXT PRIMARY KEY) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS earned (user INTEGER, key TEXT, time INTEGER, PRIMARY KEY (user, key)) WITHOUT ROWID",  // metagame objects
    "CREATE TABLE IF NOT EXISTS charms (id INTEGER PRIMARY KEY AUTOINCREMENT, user INTEGER, variant TEXT, active INTEGER, until INTEGER)",
    "CREATE TABLE IF NOT EXISTS loot_states (user INTEGER PRIMARY KEY, state BLOB)",
    "CREATE TABLE IF NOT EXISTS opponent_stats (user INTEGER PRIMARY KEY, stats BLOB)",
    "CREATE TABLE IF NOT EXISTS head_to_head (user INTEGER, other INTEGER, stats BLOB, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS recent_plays (id INTEGER PRIMARY KEY, user INTEGER, time INTEGER, play BLOB)",
    "CREATE TABLE IF NOT EXISTS boosted_levels (user INTEGER, level INTEGER, PRIMARY KEY (user, level)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS favorites (user INTEGER, other INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_members (room TEXT, user INTEGER, role INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_edits (room TEXT PRIMARY KEY, name TEXT, description TEXT)",
    "CREATE TABLE IF NOT EXISTS room_days (room TEXT, user INTEGER, next INTEGER, PRIMARY KEY (room, user)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS room_scores (room TEXT, week INTEGER, user INTEGER, points, wins, PRIMARY KEY (room, week, user))",
    "CREATE TABLE IF NOT EXISTS chat_marks (user INTEGER, mark TEXT, other, PRIMARY KEY (user, mark, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS chat_messages (room TEXT, time INTEGER, sender INTEGER, type TEXT, text TEXT, hidden, PRIMARY KEY (room, time))",
    "CREATE TABLE IF NOT EXISTS reports (user INTEGER, other INTEGER, time INTEGER, PRIMARY KEY (user, other)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS presence (user INTEGER PRIMARY KEY, seen INTEGER, returned INTEGER)",  // in ticks
    "CREATE TABLE IF NOT EXISTS games (id TEXT PRIMARY KEY, version INTEGER, game BLOB)",
    "CREATE TABLE IF NOT EXISTS ladder_climbs (user INTEGER, key TEXT, kind TEXT, state BLOB, closed DEFAULT 0, PRIMARY KEY (user, key))",
    "CREATE TABLE IF NOT EXISTS puzzles (id TEXT PRIMARY KEY, user INTEGER, game BLOB)",
    "CREATE TABLE IF NOT EXISTS journeys (user INTEGER, key TEXT, state BLOB, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS hearts (user INTEGER PRIMARY KEY, due INTEGER)",  // in ticks
    "CREATE TABLE IF NOT EXISTS puzzle_languages (user INTEGER PRIMARY KEY, language INTEGER)",
    "CREATE TABLE IF NOT EXISTS calendars (user INTEGER, key TEXT, state BLOB, PRIMARY KEY (user, key)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS showdowns (user INTEGER PRIMARY KEY, entrant BLOB)",
    "CREATE TABLE IF NOT EXISTS seats (user INTEGER, game_id TEXT, done INTEGER DEFAULT 0, PRIMARY KEY (user, game_id)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS deadlines (game_id TEXT PRIMARY KEY, due INTEGER)",  // of blitz games that run; in ticks
    "CREATE TABLE IF NOT EXISTS tallies (user INTEGER, key TEXT, day INTEGER, count INTEGER, PRIMARY KEY (user, key, day)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS challenges (user INTEGER, id TEXT, acknowledged DEFAULT 0, dismissed DEFAULT 0, extended DEFAULT 0, PRIMARY KEY (user, id))",
    "CREATE TABLE IF NOT EXISTS arena_games (game_id TEXT UNIQUE, user INTEGER, room TEXT, due INTEGER, score DEFAULT 0, state DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS inbox (number INTEGER PRIMARY KEY, user INTEGER, id TEXT, claimed DEFAULT 0, entry BLOB, UNIQUE (user, id))",
    "CREATE TABLE IF NOT EXISTS feature_stats (user INTEGER, feature INTEGER, stats BLOB, PRIMARY KEY (user, feature))",
    "CREATE TABLE IF NOT EXISTS feature_actions (user INTEGER, feature INTEGER, PRIMARY KEY (user, feature)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS answers (signature TEXT PRIMARY KEY, answer BLOB, day INTEGER DEFAULT (unixepoch() / 86400))",
    "DELETE FROM answers WHERE day < unixepoch() / 86400 - 1",  // nobody asks for them any more
};

Database::Database(const std::filesystem::path& file) : SqliteFile(file) {
    for (auto* statement : tables) Run(statement);
    EventTables::Create(*this);
}

}
