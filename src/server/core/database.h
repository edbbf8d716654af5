// What must last: accounts, games, answers given.
#pragma once
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

class Database : public SqliteFile {
public:
    explicit Database(const std::filesystem::path& file);  // with all its tables, as they are today
};

// Brings a file to today's form: all at once or not at all. It tells itself how many of the steps it has seen; a new one has
// no need of them. Throws IoError for the file of a newer program.
void Upgrade(SqliteFile& file, std::span<const char* const> tables, std::span<const char* const> steps);

// ---- Copies ----

enum class Repair { NotNeeded, FromCopy, Emptied };

// Before the file is opened. A damaged one is set aside as FILE.damaged, and the last copy takes its place.
Repair RepairDatabase(const std::filesystem::path& file);

// As it stands after the last change, while others may work with it. The old copy lasts until the new one is whole.
void CopyDatabase(const std::filesystem::path& file);

}
