#include "server/core/database_check.h"

#include <sqlite3.h>
#include <unistd.h>

#include "base/strings.h"
#include "platform/foundation/log.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// We read the file through SQLite. If we opened it ourselves and closed it again, the system would release
// all locks that SQLite holds on it. Returns null if SQLite couldn't open the file.
static sqlite3_file* FileOf(sqlite3* database) {
    sqlite3_file* file = nullptr;
    sqlite3_file_control(database, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    return file && file->pMethods ? file : nullptr;
}

// Reads the file from beginning to end, so that the system keeps it in memory. The checks jump from page to
// page, which takes a hard disk many times as long.
static void LoadIntoMemory(sqlite3* database) {
    sqlite3_file* file = FileOf(database);
    sqlite3_int64 size = 0;
    if (!file || file->pMethods->xFileSize(file, &size) != SQLITE_OK) return;
    std::vector<char> part(1 << 20);
    for (sqlite3_int64 offset = 0; offset < size; offset += std::ssize(part)) {
        const auto length = int(std::min<sqlite3_int64>(std::ssize(part), size - offset));
        file->pMethods->xRead(file, part.data(), length, offset);
    }
}

// Whether the first page of some table or index lists other pages, but the list is empty. The first page
// of a large table lists at least one other page. The first page of a small table holds its rows.
// If the table is empty, one flipped bit makes that page look like an empty list. SQLite's checks accept
// this, but no row can be added.
static bool HasEmptyPageList(sqlite3* database) {
    std::vector<sqlite3_int64> offsets;
    auto addOffset = [](void* target, int, char** values, char**) {
        static_cast<decltype(offsets)*>(target)->push_back(std::atoll(values[0]));
        return 0;
    };
    sqlite3_exec(database,
        "SELECT (rootpage - 1) * page_size FROM sqlite_schema, pragma_page_size WHERE rootpage > 1",
        addOffset, &offsets, nullptr);
    sqlite3_file* pages = FileOf(database);
    auto isEmptyList = [&](auto offset) {
        char header[12] = {};
        pages->pMethods->xRead(pages, header, sizeof header, offset);
        const bool listsPages = header[0] == 2 || header[0] == 5;  // 2: of an index, 5: of a table
        // These bytes hold the number of the last page in the list. 0 means that the list is empty.
        return listsPages && std::string_view(header + 8, 4) == std::string_view("\0\0\0", 4);
    };
    return pages && std::ranges::any_of(offsets, isEmptyList);
}

// Whether SQLite finds the file damaged. Returns false if the check fails for another reason, such as a full
// disk or missing permissions.
static bool FailsCheck(const fs::path& file, const char* check) {
    if (!fs::exists(file)) return false;
    sqlite3* database = nullptr;
    sqlite3_open(file.c_str(), &database);
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> closing(database, sqlite3_close);
    LoadIntoMemory(database);
    bool isOk = true;
    auto storeResult = [](void* target, int, char** values, char**) {
        *static_cast<bool*>(target) = std::string_view(values[0]) == "ok";
        return 0;
    };
    const int result = sqlite3_exec(database, check, storeResult, &isOk, nullptr);
    // Two bytes in the header hold the version of the file format. If one of them is damaged, SQLite takes
    // the file for a newer format, which it can only read.
    const bool isFormatDamaged =
        sqlite3_db_readonly(database, "main") == 1 && access(file.c_str(), W_OK) == 0;
    const bool isUnreadable = result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
    return !isOk || isFormatDamaged || HasEmptyPageList(database) || isUnreadable;
}

bool IsDamaged(const fs::path& file) {
    return FailsCheck(file, "PRAGMA quick_check(1)");
}

bool HasAccounts(const fs::path& file) {
    if (!fs::exists(file)) return false;
    SqliteFile database(file);
    return !database.Run("SELECT 1 FROM pragma_table_info('accounts')").empty() &&
        !database.Run("SELECT 1 FROM accounts LIMIT 1").empty();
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

// Each index is rebuilt separately, because one of them may fail: a unique index can't be rebuilt if two rows
// have the same key. That happens if the damaged index lacked the first row when the second one was added.
// Such an index stays as it is, and searches that use it miss some rows.
bool RebuildIndexes(const fs::path& file) try {
    if (!fs::exists(file)) return false;
    {
        SqliteFile database(file);
        for (auto& index : database.Run("SELECT name FROM sqlite_schema WHERE type = 'index'")) {
            try {
                database.Run(Concat("REINDEX \"", index[0].ToText(), '"').c_str());
            } catch (const IoError& failure) {
                Log::Error(failure);
            }
        }
    }
    return !IsDamaged(file);
} catch (const IoError&) {
    return false;
}

// The condition that rows `a` and `b` have the same values in these columns.
static std::string SameValuesCondition(const Text& columns) {
    std::string condition;
    for (auto& column : Split(columns, ",")) {
        condition += Concat(condition.empty() ? "" : " AND ", "a.", column, " = b.", column);
    }
    return condition;
}

// A table without rowids is sorted by its keys. If the disk damages a key, its row is in the wrong place, and
// a search for the rows around it fails as if they didn't exist. SQLite's checks don't find that.
static void PutRowsInOrder(SqliteFile& file) {
    for (auto& table : TablesOf(file)) {
        if (table.HasRowids()) continue;
        auto run = [&](auto... words) { return file.Run(Concat(words...).c_str()); };
        const bool isInOrder =
            run("SELECT 1 FROM ", table.name, " a ", table.indexClause, " WHERE NOT EXISTS (SELECT 1 FROM ",
                table.name, " b WHERE ", SameValuesCondition(table.keyColumns), ") LIMIT 1")
                .empty();
        if (isInOrder) continue;
        Log::Error("Some rows stand in the wrong place", {{"table", table.name}});
        SqliteFile::Transaction transaction(file);
        run("CREATE TEMP TABLE all_rows AS SELECT * FROM main.", table.name, ' ', table.indexClause);
        run("DELETE FROM main.", table.name);
        run("INSERT OR IGNORE INTO main.", table.name, " SELECT * FROM all_rows");
        run("DROP TABLE all_rows");
        transaction.Commit();
    }
}

// Rows are sorted last, when all tables can be read. Sorting writes a table again from the rows that can be
// read, so it would silently lose the others.
void RepairWithoutCopy(const fs::path& file) {
    // IsDamaged is asked again because the indexes can't be rebuilt if the disk is full, for example.
    if (FailsCheck(file, "PRAGMA integrity_check(1)") && !RebuildIndexes(file) && IsDamaged(file)) {
        throw DamageError("Its copy stays, for a table is damaged in " + file.string());
    }
    SqliteFile database(file);
    PutRowsInOrder(database);
}

}
