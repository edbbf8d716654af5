// An SQLite database in a file. Only one thread at a time may use it.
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
    // One value of a row. Whole numbers are held as int64. In a damaged file, a value may have become
    // anything. So that only this one value is lost, To returns 0 for a number or date that can't be read,
    // and As returns "" for such a text.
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

    // Whether other programs can use the file while it is open.
    enum class Users : uint8_t { AllPrograms, ThisProgram };

    // Creates the file if it is missing. The constructor and Run throw an IoError if they fail.
    explicit SqliteFile(const std::filesystem::path& file, Users users = Users::AllPrograms);

    // Runs a statement and returns its rows. The arguments take the places of the ? in the statement.
    std::vector<Row> Run(const char* statement, const std::vector<Value>& arguments = {});

    // Set when a statement throws a MalformedError. The code that repairs the file resets it.
    bool hasFoundDamage = false;

    // Its destructor undoes all changes since its constructor, unless Commit was called. Transactions can be
    // nested. The outermost one locks out other writers as soon as it begins. If it only began with reading,
    // SQLite would refuse its changes once another connection has written.
    class Transaction {
    public:
        explicit Transaction(SqliteFile& database);
        Transaction(const Transaction&) = delete;
        ~Transaction();
        void Commit();

        // Runs `work` when this thread's outermost transaction has been committed, or at once if there is
        // none. If one of the transactions around this call undoes its changes, `work` never runs. It mustn't
        // throw, because the changes stay.
        static void AfterCommit(std::function<void()> work);
        // Whether Commit would be followed by such work from within this transaction.
        bool HasWorkAfterCommit() const;

    private:
        SqliteFile& _database;
        const bool _isOutermost;
        const size_t _earlierWorkCount;  // what waited already when this transaction began
        bool _isCommitted = false;
    };

private:
    std::shared_ptr<sqlite3> _file;
    std::map<std::string, std::shared_ptr<sqlite3_stmt>, std::less<>>
        _preparedStatements;  // by the statement's text
};

template <class T>
T SqliteFile::Cell::To() const {
    if constexpr (std::is_arithmetic_v<T>) {
        try {
            const T number = Value::To<T>();
            // Most whole numbers are the ticks of dates. DateTime throws if there is no such date.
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
