// What must last: accounts, games, answers given.
#pragma once
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

class Database : public SqliteFile {
public:
    explicit Database(const std::filesystem::path& file);  // with all its tables, as they are today
    static int Version();  // of its tables: how many steps there are by now
};

// Brings a file to today's form: all at once or not at all. New tables and columns come by themselves, and for all else there are
// steps. The file notes how many of them it has seen; a new one needs none. Throws IoError for the file of a newer program.
void Upgrade(SqliteFile& file, std::span<const char* const> tables, std::span<const char* const> steps);

}
