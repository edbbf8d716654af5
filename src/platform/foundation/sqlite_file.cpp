/*
 * Keeps one SQLite connection, runs statements on it and returns their rows as copies. Run looks
 * up or prepares the statement, binds the arguments, steps through the rows and turns SQLite's
 * errors into exceptions; the constructor's settings and the transactions go through it too. Work
 * given to AfterCommit waits in a list that belongs to the thread: the outermost Commit runs it,
 * and a transaction that ends without Commit cuts off its own part.
 */
#include "platform/foundation/sqlite_file.h"

#include <sqlite3.h>

#include "base/main_thread.h"
#include "platform/foundation/log.h"

namespace Kindrel {

SqliteFile::SqliteFile(const std::filesystem::path& file, Users users) {
    sqlite3* opened = nullptr;
    const char* fileAccess = users == Users::ThisProgram ? "unix-excl" : nullptr;
    int result =
        sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, fileAccess);
    sqlite3_busy_timeout(opened, 5000);  // milliseconds to wait while another connection writes
    // Takes ownership before the result is checked: SQLite usually hands out a connection even
    // when opening fails, and it has to be closed. The statements are declared after _file and so
    // are finalized before it, as sqlite3_close refuses while any are left.
    _file = {opened, sqlite3_close};
    if (result != SQLITE_OK) {
        throw IoError(Concat("Cannot open ", file.string(), ": ", sqlite3_errmsg(opened)));
    }
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
}

// SQLITE_STATIC makes SQLite keep the pointers without copying, so the arguments must stay alive
// and unchanged until Run unbinds them.
static void BindArgument(sqlite3_stmt* statement, int place, const Value& value) {
    if (value.None()) {
        sqlite3_bind_null(statement, place);
    } else if (value.Is<Text>()) {
        auto& text = value.As<Text>().Str();
        sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC);
    } else if (value.Is<Bytes>()) {
        auto& bytes = value.As<Bytes>();
        // An empty container may have a null pointer, which SQLite would store as NULL instead of
        // an empty blob.
        sqlite3_bind_blob(statement, place, bytes.empty() ? "" : static_cast<const void*>(bytes.data()),
            int(bytes.size()), SQLITE_STATIC);
    } else {
        sqlite3_bind_int64(statement, place, value.To<int64_t>());
    }
}

void SqliteFile::Cell::Report(const std::exception& damaged) {
    Log::Error(damaged);
}

const Text& SqliteFile::Cell::AsText() const try {
    return Value::As<Text>();
} catch (const std::exception& damaged) {
    // Static because the caller gets a reference, which has to outlive this call.
    static const Text none = "";
    Report(damaged);
    return none;
}

static Value ReadColumn(sqlite3_stmt* statement, int column) {
    // Asks for the size only after the caller has fetched the pointer, because fetching may
    // convert the value and change its length.
    auto text = [&](const void* data) {
        return std::string_view(
            static_cast<const char*>(data), size_t(sqlite3_column_bytes(statement, column)));
    };
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_NULL: return {};
        case SQLITE_INTEGER: return int64_t(sqlite3_column_int64(statement, column));
        case SQLITE_TEXT: return text(sqlite3_column_text(statement, column));
        default: return AsBytes(text(sqlite3_column_blob(statement, column)));
    }
}

std::vector<SqliteFile::Row> SqliteFile::Run(const char* text, const std::vector<Value>& arguments) {
    auto throwError = [&] {
        const std::string message = Concat(text, ": ", sqlite3_errmsg(_file.get()));
        const int errorCode = sqlite3_errcode(_file.get());
        // A failed write has only an extended code of its own; the plain one would be
        // SQLITE_IOERR, as for a failed read.
        if (errorCode == SQLITE_FULL || sqlite3_extended_errcode(_file.get()) == SQLITE_IOERR_WRITE) {
            throw DiskFullError(message);
        }
        if (errorCode == SQLITE_CORRUPT || errorCode == SQLITE_NOTADB) {
            hasFoundDamage = true;
            throw MalformedError(message);
        }
        throw IoError(message);
    };
    // Each different text stays in the map as long as this object lives. Changing values should
    // therefore be arguments and not part of the text.
    auto preparedStatement = _preparedStatements.find(std::string_view(text));
    if (preparedStatement == _preparedStatements.end()) {
        sqlite3_stmt* prepared = nullptr;
        const int prepareResult =
            sqlite3_prepare_v3(_file.get(), text, -1, SQLITE_PREPARE_PERSISTENT, &prepared, nullptr);
        if (prepareResult != SQLITE_OK) throwError();
        preparedStatement =
            _preparedStatements.emplace(text, std::shared_ptr<sqlite3_stmt>(prepared, sqlite3_finalize))
                .first;
    }
    // The prepared statement is kept, but the arguments belong to the caller. So they are unbound at the end.
    auto release = [](sqlite3_stmt* used) {
        sqlite3_reset(used);
        sqlite3_clear_bindings(used);
    };
    // Doesn't own the statement, only resets it, also when an exception leaves Run. A query that
    // isn't reset could keep its read transaction open.
    const std::unique_ptr<sqlite3_stmt, decltype(release)> statement(
        preparedStatement->second.get(), release);
    // SQLite counts places from 1: arguments[0] goes to place 1.
    for (size_t i = 0; i < arguments.size(); ++i) BindArgument(statement.get(), int(i) + 1, arguments[i]);

    std::vector<Row> rows;
    int result = sqlite3_step(statement.get());
    while (result == SQLITE_ROW) {
        auto& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement.get()); ++column) {
            row.push_back(ReadColumn(statement.get(), column));
        }
        result = sqlite3_step(statement.get());
    }
    if (result != SQLITE_DONE) throwError();
    return rows;
}

// This thread's open transactions, and the work that waits for the end of the outermost one.
static thread_local int openTransactionCount = 0;
// Shared by all databases that this thread uses: with transactions open on two files, the work
// waits until both have ended.
static thread_local std::vector<std::function<void()>> waitingWork;

SqliteFile::Transaction::Transaction(SqliteFile& database)
    : _database(database),
      _isOutermost(sqlite3_get_autocommit(database._file.get())),
      _earlierWorkCount(waitingWork.size()) {
    _database.Run(_isOutermost ? "BEGIN IMMEDIATE" : "SAVEPOINT change");
    // Counted only after the statement has succeeded. If it throws, the destructor doesn't run,
    // and the count is still right.
    ++openTransactionCount;
}

void SqliteFile::Transaction::Commit() {
    _database.Run(_isOutermost ? "COMMIT" : "RELEASE change");
    // If the statement above throws, this stays false, and the destructor undoes the changes and
    // lowers the count.
    _isCommitted = true;
    --openTransactionCount;
    if (openTransactionCount > 0) return;
    // The list is emptied first, so that work which opens a transaction or calls AfterCommit
    // itself doesn't change the list being walked.
    for (auto& work : std::exchange(waitingWork, {})) work();
}

void SqliteFile::Transaction::AfterCommit(std::function<void()> work) {
    if (openTransactionCount > 0) {
        waitingWork.push_back(std::move(work));
    } else {
        work();
    }
}

bool SqliteFile::Transaction::HasWorkAfterCommit() const {
    return waitingWork.size() > _earlierWorkCount;
}

SqliteFile::Transaction::~Transaction() {
    if (_isCommitted) return;
    --openTransactionCount;
    // Also drops the work of inner transactions that were committed. With one piece waiting at the
    // start and three now, the last two go.
    waitingWork.resize(_earlierWorkCount);
    try {
        _database.Run(_isOutermost ? "ROLLBACK" : "ROLLBACK TO change");
        // ROLLBACK TO undoes the changes but leaves the savepoint open. As all savepoints share
        // one name, SQLite takes the innermost.
        if (!_isOutermost) _database.Run("RELEASE change");
    } catch (...) {
        MainThread::Report("Undoing a change of the database");
    }
}

}
