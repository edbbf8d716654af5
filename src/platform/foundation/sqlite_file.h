// A database in a file, for one thread at a time.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Kindrel {

BASE_EXCEPTION(DiskFullError, IoError, "The disk takes nothing more")
BASE_EXCEPTION(MalformedError, IoError, "The disk has damaged the file")

class SqliteFile {
public:
    // Whole numbers are held as int64. A damaged disk can make anything of what was written, and it may cost no more than this one
    // value: a number that is none reads as 0, and so does a date that can't be; a text that is none reads as "".
    struct Cell : Value {
        using Value::Value;
        Cell(Value value) : Value(std::move(value)) {}
        template <class T>
        T To() const;
        template <class T>
        decltype(auto) As() const;

    private:
        static void Report(const std::exception& damaged);
        const Text& AsText() const;
    };
    using Row = std::vector<Cell>;

    explicit SqliteFile(const std::filesystem::path& file);  // made when it is missing; these throw IoError

    // The rows that a statement yields. Each ? in it takes an argument.
    std::vector<Row> Run(const char* statement, const std::vector<Value>& arguments = {});

    // a statement has thrown a MalformedError since somebody last looked after the file
    bool hasMetDamage = false;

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

template <class T>
T SqliteFile::Cell::To() const {
    if constexpr (std::is_arithmetic_v<T>) {
        try {
            const T number = Value::To<T>();
            // most are ticks: it throws for what is no date
            if constexpr (std::same_as<T, int64_t>) DateTime{number};
            return number;
        } catch (const std::exception& damaged) {
            Report(damaged);
            return 0;
        }
    } else {
        return Value::To<T>();
    }
}

template <class T>
decltype(auto) SqliteFile::Cell::As() const {
    if constexpr (std::same_as<T, Text>) {
        return AsText();
    } else {
        return Value::As<T>();
    }
}

}
