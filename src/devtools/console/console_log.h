// Keeps what was logged, and turns it into rows for the console. Long lines are cut, except in messages that
// begin with GameConsole::UncutPrefix.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Harbix {

class ConsoleLog final : public ILog {
public:
    struct Row {
        std::string text;
        const char* color;
    };

    size_t width = 72;       // characters
    bool isTruncating = true;  // cuts off lines after ten rows
    std::array<bool, 3> isLevelHidden{};  // by LogLevel
    std::string filter;

    void Write(const LogEntry& entry) override;  // may be called on any thread
    // Makes rows of the new entries and passes the errors to `onError`. Returns false if there were none.
    bool AddNewRows(Callee<void(const std::string&)> onError);
    void RebuildRows();  // needed after a change of the settings above
    void Clear() { _rows.clear(); }  // until the next Redraw
    const std::deque<Row>& Rows() const { return _rows; }

private:
    struct Entry {
        LogLevel level;
        double seconds;
        std::string text;
    };
    void AddRows(const Entry& entry);
    void AddWrappedRows(std::string_view line, bool isUncut, const char* color);

    std::mutex _lock;
    std::vector<Entry> _newEntries;
    std::deque<Entry> _entries;
    std::deque<Row> _rows;
    bool _usesSecondColor = false;  // info entries have two colours in turn
};

}
