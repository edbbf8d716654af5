// Finds out whether the disk has damaged a database's file, and mends what can be mended without another file. All of it opens the
// file for itself, so it may run while the server answers.
#pragma once
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

// a table can't be read; looks through all of them: seconds for gigabytes, minutes on a slow disk
bool IsDamaged(const std::filesystem::path& file);
// a file of somebody who has played: damage may leave all tables empty, and SQLite finds nothing wrong
bool HasAccounts(const std::filesystem::path& file);

// Makes all indexes anew from their tables. The answer: whether the file is whole now. Then it has lost nothing.
bool MendIndexes(const std::filesystem::path& file);

// What a copy begins with: makes damaged indexes anew, and puts rows in order that stand in the wrong place. Throws a DamageError if
// a table is damaged.
void MakeWhole(const std::filesystem::path& file);
BASE_EXCEPTION(DamageError, IoError, "Only a repair helps the database")

// How a table is read from itself. Without that, SQLite may read an index in its place, and that may be what is damaged.
struct TableForm {
    Text name, columns;
    Text keys;  // "rowid", or the columns by which a table without rowids is ordered
    Text itself;  // "NOT INDEXED". A table without rowids is the index of its own keys: "INDEXED BY" that
    bool HasRowids() const { return keys == "rowid"; }
};
std::vector<TableForm> TablesOf(SqliteFile& file);

}
