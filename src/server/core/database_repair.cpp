#include "server/core/database_repair.h"

#include <fstream>

#include "base/strings.h"
#include "platform/foundation/log.h"
#include "server/core/database.h"
#include "server/core/database_check.h"
#include "server/core/database_files.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Copies the rows of a damaged table, from its beginning or from its end, up to the first row that can't be
// read. `copyRows` is the statement that copies them. `keys` are the columns by which they are sorted.
static void CopyReadableRows(SqliteFile& file, const std::string& copyRows, const Text& keys, bool fromEnd) {
    std::string placeholders, unindexedKeys, order;
    for (auto& key : Split(keys, ",")) {
        const char* comma = placeholders.empty() ? "" : ", ";
        placeholders += Concat(comma, '?', std::ranges::count(placeholders, '?') + 1);
        unindexedKeys += Concat(comma, '+', key);
        order += Concat(comma, key, fromEnd ? " DESC" : "");
    }
    const std::string beyond = Concat(fromEnd ? ") < (" : ") > (", placeholders, ')');
    // Selects the rows after the last one that was copied. SQLite uses the first condition to find their
    // place in the table. The second one says the same, but its "+" makes SQLite test it on each row. Without
    // it, a row in the wrong place would lead back, and the same rows would be copied again and again.
    const std::string afterLastRow = Concat(" WHERE (", keys, beyond, " AND (", unindexedKeys, beyond);
    std::vector<Value> lastKeys, rememberedKeys;
    size_t rounds = 0;
    int maxRows = 1000;
    for (;;) {
        try {
            const std::string statement = Concat(copyRows, lastKeys.empty() ? "" : afterLastRow, " ORDER BY ",
                order, " LIMIT ", maxRows, " RETURNING ", keys);
            const auto rows = file.Run(statement.c_str(), lastKeys);
            if (rows.empty()) return;
            lastKeys.assign(rows.back().begin(), rows.back().end());
            // If damage has turned a text key into a number, it is less than all texts, and leads back as
            // well. So one row is remembered, and replaced by a later one after 1, 2, 4, 8 … rounds. If the
            // remembered row comes again, we are going round in circles.
            if (lastKeys == rememberedKeys) return;
            ++rounds;
            if (std::has_single_bit(rounds)) rememberedKeys = lastKeys;
        } catch (const DiskFullError&) {
            throw;
        } catch (const IoError&) {
            // There is a damaged row among the next thousand. From here on, rows are
            // copied one by one up to it.
            if (maxRows == 1) return;
            maxRows = 1;
        }
    }
}

// A damaged page number can lead from one table into another. Then both seem to have the same rows, and we
// can't tell which of them the rows belong to.
static bool AreTablesMixedUp(SqliteFile& file) try {
    return std::ranges::any_of(file.Run("PRAGMA damaged.quick_check(10000)"),
        [](auto& row) { return row[0].ToText().Str().find("2nd reference") != std::string::npos; });
} catch (const IoError&) {
    return false;
}

// The number of upgrade steps that a file has seen is stored twice: as user_version, which counts, and as
// application_id. Programs from before the end of 2026 left application_id at 0.
static std::pair<int, int> VersionsOf(const fs::path& file) {
    SqliteFile opened(file);
    auto number = [&](const char* place) { return opened.Run(place)[0][0].To<int>(); };
    return {number("PRAGMA user_version"), number("PRAGMA application_id")};
}

// Corrects user_version if the disk has damaged it. If it is too high, the file seems to belong to a newer
// program, and nobody can play. If it is too low, steps run that the file has already seen.
//
// A file is never older than its copy, so a lower version than the copy's is wrong. The exception is an old
// backup that a player has put in the file's place. There, both numbers agree, or only the copy has the
// second one. A backup keeps its version, and runs the steps that it lacks.
static void CorrectVersion(const fs::path& file, const fs::path& copy) try {
    if (!fs::exists(file) || !fs::exists(copy)) return;
    const auto [version, repeated] = VersionsOf(file);
    const auto [copyVersion, copyRepeated] = VersionsOf(copy);
    const int newest = Database::LatestVersion();
    const bool isRight = repeated ? repeated == version : copyRepeated != 0;
    // If the copy's version is too high, a newer program has played here, or the copy is damaged itself.
    if (isRight || copyVersion > newest) return;
    if (version < copyVersion || version > newest) {
        SqliteFile(file).Run(Concat("PRAGMA user_version = ", repeated ? repeated : copyVersion).c_str());
    }
} catch (const IoError&) {
    // The file can't even be opened. RepairDatabase goes on without this correction.
}

// Corrects the names of tables and columns that the disk has damaged. SQLite stores them as text in the table
// sqlite_schema. If a flipped bit renames a column there, SQLite notices nothing. The column seems to be
// missing, and a new one would be added, without the players' data. So the tables are compared with those of
// this program (`today`). If the copy has a column of the right name and type and the file hasn't, the file
// gets the copy's text.
static void CorrectNames(const fs::path& file, const fs::path& copy) try {
    if (!fs::exists(file) || !fs::exists(copy)) return;
    Database today(":memory:");
    // Allows us to change that text. It also lets SQLite read the other tables if one text makes no sense.
    today.Run("PRAGMA writable_schema = 1");
    today.Run("ATTACH ? AS own", {Text(file.string())});
    today.Run("ATTACH ? AS copy", {Text(copy.string())});
    if (today.Run("PRAGMA own.user_version") != today.Run("PRAGMA copy.user_version")) return;
    today.Run(
        "UPDATE own.sqlite_schema AS damaged SET sql = (SELECT sql FROM copy.sqlite_schema WHERE name = damaged.name) WHERE type = 'table' AND name IN "
        "(SELECT t.name FROM main.sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table' "
        "AND EXISTS (SELECT 1 FROM pragma_table_info(t.name, 'copy') WHERE name = c.name AND type = c.type) "
        "AND NOT EXISTS (SELECT 1 FROM pragma_table_info(t.name, 'own') WHERE name = c.name AND type = c.type))");
} catch (const IoError&) {
    // The file can't be opened. RepairDatabase goes on without this correction.
}

// The first 100 bytes of a file say how to read the others. Some of them are the same in all of our
// databases. They are copied from an intact one, `fresh`.
static void RestoreHeader(const fs::path& damaged, const fs::path& fresh) {
    // Offset and length of the fields: "SQLite format 3" and sizes; version of the
    // schema's format; text encoding.
    static constexpr std::pair<int, int> LastingFields[] = {{0, 24}, {44, 4}, {56, 4}};
    std::ifstream from(fresh, std::ios::binary);
    std::fstream to(damaged, std::ios::in | std::ios::out | std::ios::binary);
    for (auto [place, size] : LastingFields) {
        char bytes[24];
        from.seekg(place).read(bytes, size);
        to.seekp(place).write(bytes, size);
    }
}

// Fills `fresh` from a damaged file. Before that, `fresh` is the copy of the database, or empty if the copy
// is damaged, too. Tables that are intact in the damaged file replace those in `fresh`, because they are
// newer. From damaged tables, all rows are taken that can be read; the others stay as they are in `fresh`.
//
// If two tables are mixed up, nothing is taken, unless `fresh` has no accounts: then doubtful rows are better
// than none. Returns whether all tables were intact.
static bool CopyReadableData(const fs::path& damaged, const fs::path& fresh) try {
    RestoreHeader(damaged, fresh);
    SqliteFile file(fresh);
    // Lets SQLite read the other tables if the description of one is damaged.
    file.Run("PRAGMA writable_schema = 1");
    file.Run("ATTACH ? AS damaged", {Text(damaged.string())});
    const bool areMixedUp = AreTablesMixedUp(file);
    const bool hasAccounts = !file.Run("SELECT 1 FROM main.accounts LIMIT 1").empty();
    if (file.Run("PRAGMA main.user_version") != file.Run("PRAGMA damaged.user_version")) return false;
    if (areMixedUp && hasAccounts) return false;
    bool areAllIntact = !areMixedUp;
    for (auto& table : TablesOf(file)) {
        // Rows keep their rowid, because other tables refer to it. It comes last, so that it counts even if a
        // key column is damaged.
        const char* rowid = table.HasRowids() ? ", rowid" : "";
        const std::string copyRows = Concat("INSERT OR REPLACE INTO main.", table.name, " (", table.columns,
            rowid, ") SELECT *", rowid, " FROM damaged.", table.name, ' ', table.indexClause);
        try {
            const auto result = file.Run(Concat("PRAGMA damaged.quick_check(", table.name, ')').c_str());
            if (result[0][0].ToText() != "ok") throw IoError(Concat("A table is damaged: ", table.name));
            SqliteFile::Transaction transaction(file);
            // Accounts are never deleted. If only the copy has an account, the damaged file has lost it.
            if (table.name != "accounts") file.Run(Concat("DELETE FROM main.", table.name).c_str());
            file.Run(copyRows.c_str());
            transaction.Commit();
        } catch (const DiskFullError&) {
            throw;
        } catch (const IoError& failure) {
            Log::Error(failure);
            areAllIntact = false;
            for (bool fromEnd : {false, true}) CopyReadableRows(file, copyRows, table.keyColumns, fromEnd);
        }
    }
    return areAllIntact;
} catch (const DiskFullError&) {
    throw;
} catch (const IoError& failure) {
    // SQLite can't open the damaged file at all.
    Log::Error(failure);
    return false;
}

namespace {

enum class State { Sound, Damaged, WithoutPlayers };  // explained in database_repair.h

}

static State StateOf(const fs::path& file, bool isTableDamaged) {
    if (!fs::exists(file)) return fs::exists(DamagedPathOf(file)) ? State::Damaged : State::WithoutPlayers;
    if (isTableDamaged) return State::Damaged;
    return HasAccounts(file) ? State::Sound : State::WithoutPlayers;
}

static bool IsOlderThanCopy(const fs::path& file, const fs::path& copy) {
    std::error_code missing;  // a missing file has the earliest time
    return std::max(fs::last_write_time(file, missing),
               fs::last_write_time(file.string() + "-wal", missing)) < fs::last_write_time(copy, missing);
}

// If this program has more upgrade steps than the copy has seen, it is about to change the file.
bool IsCopyCurrent(const fs::path& file) try {
    const fs::path copy = CopyPathOf(file);
    return fs::exists(file) && IsOlderThanCopy(file, copy) &&
        VersionsOf(copy).first == Database::LatestVersion();
} catch (const IoError&) {
    return false;  // the copy is damaged
}

Repair RepairDatabase(
    const fs::path& file, bool isDamaged, const std::function<void(const fs::path& fresh)>& prepare) {
    const fs::path copy = CopyPathOf(file);
    const fs::path fresh = file.string() + ".new";
    // The damaged file was repaired already. Only the last step is missing, which renames it. Programs from
    // before the end of 2026 left it out, and made the next copy.
    if (fs::exists(file) || IsOlderThanCopy(DamagedPathOf(file), copy)) {
        RenameToBeforeRepair(DamagedPathOf(file), file);
    }
    const fs::path oldFile = fs::exists(file) ? file : DamagedPathOf(file);
    CorrectVersion(oldFile, copy);
    CorrectNames(oldFile, copy);
    // If only indexes are damaged, this repairs the file.
    const bool isTableDamaged = isDamaged && !RebuildIndexes(file);
    const State state = StateOf(file, isTableDamaged);
    if (state == State::Sound) return Repair::NotNeeded;
    const bool isCopyDamaged = IsDamaged(copy);
    const bool hasCopy = !isCopyDamaged && HasAccounts(copy);
    // Nobody has played yet.
    if (state == State::WithoutPlayers && !isCopyDamaged && !hasCopy) return Repair::NotNeeded;

    const UnfinishedFile unfinished(fresh);
    std::error_code refused;
    if (hasCopy) {
        const bool isCopied = fs::copy_file(copy, fresh, refused);
        if (!isCopied) throw IoError("No room to restore " + file.string());
    } else {
        Database empty(fresh);
    }
    // An index of the copy may lack an entry. IsDamaged doesn't find that, but `prepare` would fail.
    RebuildIndexes(fresh);
    if (isCopyDamaged) CopyReadableData(copy, fresh);
    const bool isComplete = state == State::Damaged && CopyReadableData(oldFile, fresh);
    const bool isRestored = HasAccounts(fresh);
    if (isRestored && prepare) prepare(fresh);

    if (state == State::Damaged) {
        RenameToDamaged(file);
    } else {
        // The file has no players. It isn't set aside: if the program ended here, the next start would repair
        // it, and replace tables of the copy by empty ones.
        RenameToBeforeRepair(file, file);
    }
    if (isRestored) {
        ReplaceFile(file, fresh);
    } else {
        Database empty(file);
    }
    RenameToBeforeRepair(DamagedPathOf(file), file);
    if (isCopyDamaged) RenameToDamaged(copy);
    Log::Error("The database was damaged", {{"file", file.string()}, {"restored", isRestored}});
    if (!isRestored) return Repair::Emptied;
    return isComplete ? Repair::Complete : Repair::FromCopy;
}

}
