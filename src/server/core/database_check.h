// Finds out whether the disk has damaged a database file, and repairs what can be repaired without a copy.
// Functions that take a path open the file themselves, so they can run while the server answers requests.
#pragma once
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

// Whether a table can't be read. This reads all tables: seconds for gigabytes, minutes on a slow disk.
bool IsDamaged(const std::filesystem::path& file);
// Whether there is at least one account. Damage can make all tables look empty without SQLite noticing.
bool HasAccounts(const std::filesystem::path& file);

// Rebuilds all indexes from their tables. Returns whether the file is intact
// afterwards; then nothing was lost.
bool RebuildIndexes(const std::filesystem::path& file);

// The first step of a copy: rebuilds damaged indexes, and moves rows that are in the wrong place. Throws a
// DamageError if a table is damaged.
void RepairWithoutCopy(const std::filesystem::path& file);
BASE_EXCEPTION(DamageError, IoError, "Only a repair helps the database")

// Says how to make SQLite read a table itself. Otherwise it may read an index
// instead, and that may be damaged.
struct TableForm {
    Text name;
    Text columns;  // separated by commas
    // "rowid", or the columns of the primary key if the table has no rowids
    Text keyColumns;
    // The clause behind the table's name: "NOT INDEXED". A table without rowids is stored as the index of its
    // primary key, so its clause is "INDEXED BY" with the name of that index.
    Text indexClause;
    bool HasRowids() const { return keyColumns == "rowid"; }
};
std::vector<TableForm> TablesOf(SqliteFile& file);

}
