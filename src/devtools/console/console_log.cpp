/*
 * Collects log entries from any thread and turns them into coloured rows of limited width. Write
 * only queues an entry under the lock, and AddNewRows later takes the queue over, reports errors
 * and makes rows. Entries are kept apart from rows, so RebuildRows can apply changed settings to
 * old messages. Except for the queue, the state has no lock and belongs to the thread that calls
 * AddNewRows.
 */
#include "devtools/console/console_log.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "engine/app.h"
#include "framework/mvvm/game_console.h"

namespace Harbix {

static constexpr size_t MaxRowsPerLine = 10, MaxStored = 5000;

void ConsoleLog::Write(const LogEntry& entry) {
    if (entry.message.starts_with("GameConsoleDebug")) return;
    std::string text(entry.message);
    for (auto& [key, value] : entry.dimensions) {
        // The first dimension is recognised by its address: "Done" with a=1 and b=2 becomes "Done
        // · a: 1, b: 2".
        text += Concat(&key == &entry.dimensions[0].key ? " · " : ", ", key, ": ", value);
    }
    std::lock_guard hold(_lock);
    _newEntries.push_back({entry.level, Time::SinceStart(), std::move(text)});
}

bool ConsoleLog::AddNewRows(Callee<void(const std::string&)> onError) {
    std::vector<Entry> newEntries;
    {
        std::lock_guard hold(_lock);
        // Swapping keeps the lock short and leaves it free while onError runs. If onError logged
        // something under the lock, Write would wait for its own thread.
        newEntries.swap(_newEntries);
    }
    for (auto& entry : newEntries) {
        if (entry.level == LogLevel::Error) onError(entry.text);
        AddRows(entry);
        _entries.push_back(std::move(entry));
    }
    while (_entries.size() > MaxStored) _entries.pop_front();
    while (_rows.size() > MaxStored) _rows.pop_front();
    return !newEntries.empty();
}

void ConsoleLog::RebuildRows() {
    _rows.clear();
    for (auto& entry : _entries) AddRows(entry);
}

void ConsoleLog::AddRows(const Entry& entry) {
    if (isLevelHidden[size_t(entry.level)]) return;
    // The filter looks at the whole message, so one match shows all its rows.
    const bool isFound = filter.empty() || ToLower(entry.text).find(ToLower(filter)) != std::string::npos;
    if (!isFound) return;
    const bool isUncut = entry.text.starts_with(GameConsole::UncutPrefix);
    const char* color = "#ffeb04";
    const char* prefix = "WARNING! ";
    if (entry.level == LogLevel::Error) {
        color = "#ff6b5e";
        prefix = "ERROR! ";
    } else if (entry.level == LogLevel::Info) {
        _usesSecondColor = !_usesSecondColor;
        color = _usesSecondColor ? "#00ffff" : "#ffffff";
        prefix = "";
    }
    char time[32];
    std::snprintf(time, sizeof time, "[%.5f] ", entry.seconds);
    auto text = Concat(time, prefix, entry.text.substr(isUncut ? GameConsole::UncutPrefix.size() : 0));
    std::erase(text, '\r');
    for (auto& line : Split(text, "\n", /*skipEmpty=*/true)) {
        AddWrappedRows(line, isUncut || !isTruncating, color);
    }
}

void ConsoleLog::AddWrappedRows(std::string_view line, bool isUncut, const char* color) {
    for (size_t row = 0; !line.empty(); ++row) {
        // Rows are counted for each line of a message, not for the message as a whole.
        if (row == MaxRowsPerLine && !isUncut) return _rows.push_back({"  ...truncated...", "#ff00ff"});
        std::string_view indent = row ? "  " : "";
        size_t end = std::min(line.size(), width - indent.size());
        while (end < line.size() && (line[end] & 0xC0) == 0x80) ++end;  // never cuts a character in two
        _rows.push_back({Concat(indent, line.substr(0, end)), color});
        line.remove_prefix(end);
    }
}

}
