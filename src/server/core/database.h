// The server's database. It holds all that must outlast a restart: accounts, games,
// recent answers to requests.
#pragma once
#include "platform/foundation/log.h"
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

class Database : public SqliteFile {
public:
    // Creates or opens the file, and upgrades it to the latest version.
    explicit Database(const std::filesystem::path& file);
    // The number of upgrade steps that exist.
    static int LatestVersion();
};

// Makes one of several changes that don't depend on each other. If its data is broken, only this change is
// undone, and the failure is logged with `record`. An IoError is thrown, because it concerns all of them.
void ChangeSeparately(SqliteFile& database, const LogDimensions& record, const std::function<void()>& change,
    Log::Where where = Log::Where::current());

// Upgrades a file to the latest version, in a single transaction. Missing tables and columns are added
// automatically; all other changes need a step. The file stores how many steps it has seen. A new file gets
// the latest tables and skips all steps. Throws IoError if a newer program has upgraded the file.
void UpgradeDatabase(
    SqliteFile& file, std::span<const char* const> tables, std::span<const char* const> steps);

}
