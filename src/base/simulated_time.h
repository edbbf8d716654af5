// For tests: while one of these lives, the date is always the same at first and moves only when it is told to, in every
// process that has one on the same file. DateTime::UtcNow() and the client's clocks go by it.
#pragma once
#include "base/date_time.h"

namespace Base {

class SimulatedTime {
public:
    // a Wednesday
    static DateTime Beginning() { return DateTime(2027, 3, 10, 15, 0, 0, 0, DateTimeKind::Utc); }
    static std::optional<TimeSpan> Elapsed();  // none while time is real

    explicit SimulatedTime(const std::filesystem::path& file);  // which is made if it is not there
    SimulatedTime(const SimulatedTime&) = delete;
    ~SimulatedTime();

    void Advance(TimeSpan span);
};

}
