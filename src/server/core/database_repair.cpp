#include "server/core/database_repair.h"

#include <fstream>

#include "base/strings.h"
#include "platform/foundation/log.h"
#include "server/core/database.h"
#include "server/core/database_check.h"
#include "server/core/database_files.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Takes the rows of a damaged table, from its beginning or from its end, up to the first that can't be read. `take` is the statement that
// copies them, `keys` the columns by which they are ordered.
static void TakeRows(SqliteFile& file, const std::string& take, const Text& keys, bool fromEnd) {
    std::string places, plain, order;
    for (auto& key : Split(keys, ",")) {
        const char* comma = places.empty() ? "" : ", ";
        places += Concat(comma, '?', std::ranges::count(places, '?') + 1);
        plain += Concat(comma, '+', key);
        order += Concat(comma, key, fromEnd ? " DESC" : "");
    }
    const std::string beyond = Concat(fromEnd ? ") < (" : ") > (", places, ')');
    // The rows after the last one that was taken. SQLite looks for the first condition's place in the table; the second, with "+", is
    // asked of each row. Without it, a row in the wrong place would lead back, and the same rows would come again without end.
    const std::string next = Concat(" WHERE (", keys, beyond, " AND (", plain, beyond);
    std::vector<Value> last, passed;
    size_t times = 0;
    for (int most = 1000;;) try {
            const auto rows = file.Run(Concat(take, last.empty() ? "" : next, " ORDER BY ", order, " LIMIT ",
                                           most, " RETURNING ", keys)
                                           .c_str(),
                last);
            if (rows.empty()) return;
            last.assign(rows.back().begin(), rows.back().end());
            // A key that has become a number stands among texts, but is less than any of them, and leads back, too. So one row is remembered, a
            // later one after 1, 2, 4, 8 … times. If it comes again, we go in a circle.
            if (last == passed) return;
            if (std::has_single_bit(++times)) passed = last;
        } catch (const DiskFullError&) {
            throw;
        } catch (const IoError&) {
            // a damaged row is among the next thousand: from here on they are taken one by one, up to it
            if (std::exchange(most, 1) == 1) return;
        }
}

// A damaged page number can lead from one table into another. Both then have the same rows, and we can't tell whose they are.
static bool AreTablesMixedUp(SqliteFile& file) try {
    return std::ranges::any_of(file.Run("PRAGMA damaged.quick_check(10000)"),
        [](auto& row) { return row[0].ToText().Str().find("2nd reference") != std::string::npos; });
} catch (const IoError&) {
    return false;
}

// A file says in two places how many steps it has seen: as user_version, which counts, and again as application_id. Files of programs from
// before the end of 2026 have 0 in the second place.
static std::pair<int, int> VersionsOf(const fs::path& file) {
    SqliteFile opened(file);
    auto number = [&](const char* place) { return opened.Run(place)[0][0].To<int>(); };
    return {number("PRAGMA user_version"), number("PRAGMA application_id")};
}

// If the disk has damaged user_version, the file seems to be a newer program's, and nobody can play; or steps run that it has seen. A file
// is never older than its copy, so we can tell. Only somebody who puts an old backup in its place makes it older: then both places agree,
// or the backup has only one of them and the copy has two. Such a file stays as it is, and sees the steps that it lacks.
static void MendVersion(const fs::path& file, const fs::path& copy) try {
    if (!fs::exists(file) || !fs::exists(copy)) return;
    const auto [own, again] = VersionsOf(file);
    const auto [before, beforeAgain] = VersionsOf(copy);
    const int newest = Database::Version();
    const bool isRight = again ? again == own : beforeAgain != 0;
    // a newer program has played here, or the copy is what is damaged
    if (isRight || before > newest) return;
    if (own < before || own > newest) {
        SqliteFile(file).Run(Concat("PRAGMA user_version = ", again ? again : before).c_str());
    }
} catch (const IoError&) {  // the file can't even be opened: RepairDatabase goes on without this
}

// SQLite keeps the names of tables and columns as text, in the table sqlite_schema. One flipped bit there gives a column another name. SQLite
// finds nothing wrong with that, but the column seems to be gone, and a new one is made, without what players had there. So each table is
// looked for as this program knows it (`today`). If the copy has it so and the file hasn't, the file gets the copy's text.
static void MendNames(const fs::path& file, const fs::path& copy) try {
    if (!fs::exists(file) || !fs::exists(copy)) return;
    Database today(":memory:");
    // lets us change that text; and one that makes no sense keeps SQLite from no other table
    today.Run("PRAGMA writable_schema = 1");
    today.Run("ATTACH ? AS own", {Text(file.string())});
    today.Run("ATTACH ? AS copy", {Text(copy.string())});
    if (today.Run("PRAGMA own.user_version") != today.Run("PRAGMA copy.user_version")) return;
    today.Run(
        "UPDATE own.sqlite_schema AS damaged SET sql = (SELECT sql FROM copy.sqlite_schema WHERE name = damaged.name) WHERE type = 'table' AND name IN "
        "(SELECT t.name FROM main.sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table' "
        "AND EXISTS (SELECT 1 FROM pragma_table_info(t.name, 'copy') WHERE name = c.name AND type = c.type) "
        "AND NOT EXISTS (SELECT 1 FROM pragma_table_info(t.name, 'own') WHERE name = c.name AND type = c.type))");
} catch (const IoError&) {  // as above
}

// The first 100 bytes of a file say how to read all others. Some of them are the same in each of our databases: they are taken from a good
// one, `fresh`.
static void RenewHead(const fs::path& damaged, const fs::path& fresh) {
    // place and length: "SQLite format 3" and sizes; format of the schema; UTF-8
    static constexpr std::pair<int, int> Lasting[] = {{0, 24}, {44, 4}, {56, 4}};
    std::ifstream from(fresh, std::ios::binary);
    std::fstream to(damaged, std::ios::in | std::ios::out | std::ios::binary);
    for (auto [place, size] : Lasting) {
        char bytes[24];
        from.seekg(place).read(bytes, size);
        to.seekp(place).write(bytes, size);
    }
}

// `fresh` is the copy. What was done after it was made is only in the damaged file. So each table that is whole there replaces the copy's.
// From a damaged table come all rows that can be read; the others stay as in the copy. If there is no copy, tables that are mixed up are
// taken, too: else everybody would lose all. The answer: whether all tables were whole.
static bool TakeWhatIsWhole(const fs::path& damaged, const fs::path& fresh) try {
    RenewHead(damaged, fresh);
    SqliteFile file(fresh);
    file.Run("PRAGMA writable_schema = 1");  // a damaged description of one table keeps SQLite from no other
    file.Run("ATTACH ? AS damaged", {Text(damaged.string())});
    const bool areMixedUp = AreTablesMixedUp(file),
               hasAccounts = !file.Run("SELECT 1 FROM main.accounts LIMIT 1").empty();
    if (file.Run("PRAGMA main.user_version") != file.Run("PRAGMA damaged.user_version") ||
        (areMixedUp && hasAccounts)) {
        return false;
    }
    bool areAllWhole = !areMixedUp;
    for (auto& table : TablesOf(file)) {
        // other tables refer to it. Given last, it counts even if a key column is damaged
        const char* rowid = table.HasRowids() ? ", rowid" : "";
        const std::string take = Concat("INSERT OR REPLACE INTO main.", table.name, " (", table.columns,
            rowid, ") SELECT *", rowid, " FROM damaged.", table.name, ' ', table.itself);
        try {
            const auto state = file.Run(Concat("PRAGMA damaged.quick_check(", table.name, ')').c_str());
            if (state[0][0].ToText() != "ok") throw IoError(Concat("A table is damaged: ", table.name));
            SqliteFile::Change change(file);
            // accounts are never deleted: one that only the copy has was lost
            if (table.name != "accounts") file.Run(Concat("DELETE FROM main.", table.name).c_str());
            file.Run(take.c_str());
            change.Keep();
        } catch (const DiskFullError&) {
            throw;
        } catch (const IoError& failure) {
            Log::Error(failure);
            areAllWhole = false;
            for (bool fromEnd : {false, true}) TakeRows(file, take, table.keys, fromEnd);
        }
    }
    return areAllWhole;
} catch (const DiskFullError&) {
    throw;
} catch (const IoError& failure) {  // SQLite can't open it at all
    Log::Error(failure);
    return false;
}

namespace {

enum class State { Sound, Damaged, WithoutPlayers };  // database_repair.h explains them

}

static State StateOf(const fs::path& file, bool isDamaged) {
    if (!fs::exists(file)) return fs::exists(DamagedOf(file)) ? State::Damaged : State::WithoutPlayers;
    if (isDamaged && !MendIndexes(file)) return State::Damaged;
    return HasAccounts(file) ? State::Sound : State::WithoutPlayers;
}

// Programs from before the end of 2026 left the damaged file under that name after its repair, too. The copy has been made since.
static bool IsOlder(const fs::path& damaged, const fs::path& copy) {
    std::error_code missing;  // then the time is the earliest that there is
    return std::max(fs::last_write_time(damaged, missing),
               fs::last_write_time(damaged.string() + "-wal", missing)) < fs::last_write_time(copy, missing);
}

Repair RepairDatabase(
    const fs::path& file, bool isDamaged, const std::function<void(const fs::path& fresh)>& prepare) {
    const fs::path copy = CopyOf(file), fresh = file.string() + ".new";
    // its repair lacked only this last step
    if (fs::exists(file) || IsOlder(DamagedOf(file), copy)) PutAway(DamagedOf(file), file);
    const fs::path found = fs::exists(file) ? file : DamagedOf(file);
    MendVersion(found, copy);
    MendNames(found, copy);
    const State state = StateOf(file, isDamaged);
    if (state == State::Sound) return Repair::NotNeeded;
    const bool isCopyDamaged = IsDamaged(copy), hasCopy = !isCopyDamaged && HasAccounts(copy);
    // nobody has played yet
    if (state == State::WithoutPlayers && !isCopyDamaged && !hasCopy) return Repair::NotNeeded;

    const UnfinishedFile unfinished(fresh);
    std::error_code refused;
    if (hasCopy && !fs::copy_file(copy, fresh, refused)) throw IoError("No room to restore " + file.string());
    if (!hasCopy) Database empty(fresh);
    // one of the copy's may lack an entry: IsDamaged doesn't see that, and `prepare` would fail
    MendIndexes(fresh);
    if (isCopyDamaged) TakeWhatIsWhole(copy, fresh);
    const bool isComplete = state == State::Damaged && TakeWhatIsWhole(found, fresh);
    const bool isRestored = HasAccounts(fresh);
    if (isRestored && prepare) prepare(fresh);

    if (state == State::Damaged) SetAside(file);
    // it has no players: a start that is broken off here must not fill the copy's tables from it
    else {
        PutAway(file, file);
    }
    if (isRestored) {
        ReplaceFile(file, fresh);
    } else {
        Database empty(file);
    }
    PutAway(DamagedOf(file), file);
    if (isCopyDamaged) SetAside(copy);
    Log::Error("The database was damaged", {{"file", file.string()}, {"restored", isRestored}});
    return !isRestored ? Repair::Emptied : isComplete ? Repair::Complete : Repair::FromCopy;
}

}
