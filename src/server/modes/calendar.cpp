#include "server/modes/calendar.h"

#include "platform/foundation/clock.h"

namespace Lexaro::Server {

DateTime Now() { return Clock::Instance()->ServerTime(); }

using Steady = std::chrono::steady_clock;
static std::atomic<Steady::time_point> trustedFrom{};
static std::atomic<int64_t> distrustedSince = std::numeric_limits<int64_t>::max();  // by that clock
static std::atomic<int64_t> uptimeThen = 0;

// It goes on while a laptop sleeps, and nobody sets it.
static int64_t Uptime() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec * TimeSpan::PerSecond;
}

void DistrustClock(double seconds) {
    if (seconds > 0) distrustedSince = Now().Ticks(), uptimeThen = Uptime();
    trustedFrom = Steady::now() + std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(seconds));
}
bool IsClockTrusted() { return Steady::now() >= trustedFrom.load(); }
bool IsClockTrustedSince(DateTime time) { return IsClockTrusted() || time.Ticks() >= distrustedSince; }
bool WasClockBehind(DateTime time) {
    const int64_t start = Now().Ticks() - (Uptime() - uptimeThen);  // as the clock has it now
    return IsClockTrusted() && time.Ticks() >= distrustedSince && time.Ticks() < start - TimeSpan::PerMinute;
}
bool IsSurelyPast(DateTime time) { return Now() >= (IsClockTrusted() ? time : time.AddDays(1)); }

RECORD(Calendar, Hours = 1, ShiftHours = 2, BreakHours = 3);

// Counted from a Monday that is near enough for the numbers to stay small: 3 January 2000.
static constexpr int64_t FirstHour = int64_t(730'121) * 24;

static DateTime AtHour(int64_t hour) { return DateTime(hour * TimeSpan::PerHour, DateTimeKind::Utc); }

bool Round::IsOver() const { return End <= Now(); }

Round Calendar::Numbered(int number) const {
    const int64_t start = FirstHour + ShiftHours + int64_t(number) * Hours;
    return {number, AtHour(start), AtHour(start + Hours - BreakHours)};
}

Round Calendar::At(DateTime time) const {
    if (Hours <= BreakHours) throw InvalidOperation("A calendar's Hours must be more than its BreakHours");
    return Numbered(int(std::max<int64_t>(time.Ticks() / TimeSpan::PerHour - FirstHour - ShiftHours, 0) / Hours));
}

Round Calendar::Current() const { return At(Now()); }

Round Calendar::Kept(int number) const {
    const int current = Current().Number;
    Round round = Numbered(number > current && IsClockTrusted() ? current - 1 : number);
    round.Number = number;
    return round;
}

}
