// A clock for tests. While a SimulatedTime exists, DateTime::UtcNow() and the client's clocks begin at
// Beginning() and move only when Advance is called. All processes that use the same file share the time.
#pragma once
#include "base/date_time.h"

namespace Base {

class SimulatedTime {
public:
    // This is a Wednesday.
    static DateTime Beginning() { return DateTime(2027, 3, 10, 15, 0, 0, 0, DateTimeKind::Utc); }
    static std::optional<TimeSpan> Elapsed();  // nullopt while time is real

    explicit SimulatedTime(const std::filesystem::path& file);  // creates the file if it is missing
    SimulatedTime(const SimulatedTime&) = delete;
    ~SimulatedTime();

    void Advance(TimeSpan span);
};

}
