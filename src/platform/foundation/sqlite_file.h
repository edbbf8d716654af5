// A database in a file, for one thread at a time.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Kindrel {

BASE_EXCEPTION(DiskFullError, IoError, "The disk takes nothing more")

class SqliteFile {
public:
    using Row = std::vector<Value>;  // whole numbers as int64

    explicit SqliteFile(const std::filesystem::path& file);  // made when it is missing; these throw IoError

    // The rows that a statement yields. Each ? in it takes an argument.
    std::vector<Row> Run(const char* statement, const std::vector<Value>& arguments = {});

    // All that is changed while it lives is undone when it goes, unless it is kept. One may stand inside another. From its beginning
    // on nobody else writes: SQLite refuses what was begun by reading, once another connection has written.
    class Change {
    public:
        explicit Change(SqliteFile& database);
        Change(const Change&) = delete;
        ~Change();
        void Keep();

    private:
        SqliteFile& _database;
        const bool _isOutermost;
        bool _kept = false;
    };

private:
    std::shared_ptr<sqlite3> _file;
    std::map<std::string, std::shared_ptr<sqlite3_stmt>, std::less<>> _prepared;  // by their texts
};

}
