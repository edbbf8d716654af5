#include "platform/foundation/sqlite_file.h"

#include <sqlite3.h>

#include "base/main_thread.h"

namespace Kindrel {

SqliteFile::SqliteFile(const std::filesystem::path& file) {
    sqlite3* opened = nullptr;
    int result = sqlite3_open(file.c_str(), &opened);
    _file = {opened, sqlite3_close};
    if (result != SQLITE_OK) throw IoError(Concat("Cannot open ", file.string(), ": ", sqlite3_errmsg(opened)));
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
}

static void Bind(sqlite3_stmt* statement, int place, const Value& value) {
    if (value.None()) {
        sqlite3_bind_null(statement, place);
    } else if (value.Is<Text>()) {
        auto& text = value.As<Text>().Str();
        sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC);
    } else if (value.Is<Bytes>()) {
        auto& bytes = value.As<Bytes>();
        sqlite3_bind_blob(statement, place, bytes.empty() ? "" : static_cast<const void*>(bytes.data()), int(bytes.size()), SQLITE_STATIC);
    } else {
        sqlite3_bind_int64(statement, place, value.To<int64_t>());
    }
}

static Value Read(sqlite3_stmt* statement, int column) {
    auto text = [&](const void* data) { return std::string_view(static_cast<const char*>(data), size_t(sqlite3_column_bytes(statement, column))); };
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_NULL: return {};
        case SQLITE_INTEGER: return int64_t(sqlite3_column_int64(statement, column));
        case SQLITE_TEXT: return text(sqlite3_column_text(statement, column));
        default: return AsBytes(text(sqlite3_column_blob(statement, column)));
    }
}

std::vector<SqliteFile::Row> SqliteFile::Run(const char* text, const std::vector<Value>& arguments) {
    auto fail = [&] { throw IoError(Concat(text, ": ", sqlite3_errmsg(_file.get()))); };
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(_file.get(), text, -1, &prepared, nullptr) != SQLITE_OK) fail();
    std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, sqlite3_finalize);
    for (size_t i = 0; i < arguments.size(); ++i) Bind(prepared, int(i) + 1, arguments[i]);

    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(prepared)) == SQLITE_ROW) {
        auto& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(prepared); ++column) row.push_back(Read(prepared, column));
    }
    if (result != SQLITE_DONE) fail();
    return rows;
}

void SqliteFile::Change::Keep() {
    _database.Run("RELEASE change");
    _kept = true;
}

SqliteFile::Change::~Change() {
    if (_kept) return;
    try {
        _database.Run("ROLLBACK TO change");
        _database.Run("RELEASE change");
    } catch (...) {
        MainThread::Report("Undoing a change of the database");
    }
}

}
