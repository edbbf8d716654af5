#include "server/core/database_check.h"

#include <sqlite3.h>
#include <unistd.h>

#include "base/strings.h"
#include "platform/foundation/log.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// The first page of a large table only lists other pages, at least one. The first page of an empty table has rows of its own, and none
// yet. One flipped bit makes the second look like the first, with an empty list. SQLite's checks don't find that, but whoever adds a row
// to such a table fails.
static bool LeadsNowhere(sqlite3* opened) {
    std::vector<sqlite3_int64> places;
    auto note = [](void* to, int, char** values, char**) {
        static_cast<decltype(places)*>(to)->push_back(std::atoll(values[0]));
        return 0;
    };
    sqlite3_exec(opened,
        "SELECT (rootpage - 1) * page_size FROM sqlite_schema, pragma_page_size WHERE rootpage > 1", note,
        &places, nullptr);
    // Read through SQLite. If we opened the file ourselves and closed it again, the system would drop all locks that SQLite holds on it.
    sqlite3_file* pages = nullptr;
    sqlite3_file_control(opened, "main", SQLITE_FCNTL_FILE_POINTER, &pages);
    return pages && pages->pMethods && std::ranges::any_of(places, [&](auto place) {
        char head[12] = {};
        pages->pMethods->xRead(pages, head, sizeof head, place);
        const bool listsPages = head[0] == 2 || head[0] == 5;  // of an index, of a table
        // the last page of its list: none
        return listsPages && std::string_view(head + 8, 4) == std::string_view("\0\0\0", 4);
    });
}

// Whether SQLite finds the file damaged. A full disk or a missing right to read it is no damage: then this is false.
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
    // Two bytes of its head name the form of the file. If one is damaged, SQLite takes it for a newer form, which it may only read.
    const bool isLocked = sqlite3_db_readonly(opened, "main") == 1 && access(file.c_str(), W_OK) == 0;
    return !isGood || isLocked || LeadsNowhere(opened) || result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

bool IsDamaged(const fs::path& file) {
    return FailsCheck(file, "PRAGMA quick_check(1)");
}

bool HasAccounts(const fs::path& file) {
    if (!fs::exists(file)) return false;
    SqliteFile opened(file);
    return !opened.Run("SELECT 1 FROM pragma_table_info('accounts')").empty() &&
        !opened.Run("SELECT 1 FROM accounts LIMIT 1").empty();
}

std::vector<TableForm> TablesOf(SqliteFile& file) {
    std::vector<TableForm> tables;
    for (auto& row :
        file.Run(
            "SELECT name, (SELECT group_concat(name) FROM pragma_table_info(t.name)), "
            "iif(wr, (SELECT group_concat(name) FROM (SELECT name FROM pragma_table_info(t.name) WHERE pk ORDER BY pk)), 'rowid'), "
            "iif(wr, 'INDEXED BY ' || (SELECT name FROM pragma_index_list(t.name) WHERE origin = 'pk'), 'NOT INDEXED') "
            "FROM pragma_table_list t WHERE schema = 'main' AND type = 'table' AND name NOT LIKE 'sqlite_%'")) {
        tables.push_back({row[0].ToText(), row[1].ToText(), row[2].ToText(), row[3].ToText()});
    }
    return tables;
}

// Each by itself: one can't be made anew if two rows have the same key, as when it had lost the first before the second came. It stays as it
// is, and only what it is for finds too little.
bool MendIndexes(const fs::path& file) try {
    if (!fs::exists(file)) return false;
    {
        SqliteFile whole(file);
        for (auto& index : whole.Run("SELECT name FROM sqlite_schema WHERE type = 'index'")) try {
                whole.Run(Concat("REINDEX \"", index[0].ToText(), '"').c_str());
            } catch (const IoError& failure) {
                Log::Error(failure);
            }
    }
    return !IsDamaged(file);
} catch (const IoError&) {
    return false;
}

// Rows `a` and `b` have the same values in these columns.
static std::string AreSame(const Text& columns) {
    std::string all;
    for (auto& column : Split(columns, ",")) {
        all += Concat(all.empty() ? "" : " AND ", "a.", column, " = b.", column);
    }
    return all;
}

// A table without rowids lies in the order of its keys. If the disk damages a key, its row stands in the wrong place, and a search for
// its neighbours goes astray: they seem to be gone. SQLite's checks don't find that.
static void PutRowsInOrder(SqliteFile& file) {
    for (auto& table : TablesOf(file)) {
        if (table.HasRowids()) continue;
        auto run = [&](auto... words) { return file.Run(Concat(words...).c_str()); };
        if (run("SELECT 1 FROM ", table.name, " a ", table.itself, " WHERE NOT EXISTS (SELECT 1 FROM ",
                table.name, " b WHERE ", AreSame(table.keys), ") LIMIT 1")
                .empty()) {
            continue;
        }
        Log::Error("Some rows stand in the wrong place", {{"table", table.name}});
        SqliteFile::Change change(file);
        run("CREATE TEMP TABLE all_rows AS SELECT * FROM main.", table.name, ' ', table.itself);
        run("DELETE FROM main.", table.name);
        run("INSERT OR IGNORE INTO main.", table.name, " SELECT * FROM all_rows");
        run("DROP TABLE all_rows");
        change.Keep();
    }
}

// Rows are put in order last, once all tables can be read: that writes a table anew from what can be read of it, and the rest would be
// lost without a word.
void MakeWhole(const fs::path& file) {
    if (FailsCheck(file, "PRAGMA integrity_check(1)") && !MendIndexes(file) && IsDamaged(file)) {
        throw DamageError("Its copy stays, for a table is damaged in " + file.string());
    }
    SqliteFile whole(file);
    PutRowsInOrder(whole);
}

}
