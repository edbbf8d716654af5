// What must last: accounts, games, answers given.
#pragma once
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

class Database : public SqliteFile {
public:
    explicit Database(const std::filesystem::path& file);  // with all its tables
};

}
