#include "server/modes/calendar.h"

#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/log.h"

namespace Lexaro::Server {

RECORD(Calendar, Hours = 1, ShiftHours = 2, BreakHours = 3);

// Rounds are counted from Monday, 3 January 2000, so that their numbers stay small.
static constexpr int64_t FirstHour = int64_t(730'121) * 24;

static DateTime DateAtHour(int64_t hour) {
    return DateTime(hour * TimeSpan::PerHour, DateTimeKind::Utc);
}

bool Round::IsOver() const {
    return End <= Now();
}

Round Calendar::RoundNumbered(int number) const {
    const int64_t start = FirstHour + ShiftHours + int64_t(number) * Hours;
    return {number, DateAtHour(start), DateAtHour(start + Hours - BreakHours)};
}

Round Calendar::RoundAt(DateTime time) const {
    if (Hours <= BreakHours) throw InvalidOperation("A calendar's Hours must be more than its BreakHours");
    return RoundNumbered(
        int(std::max<int64_t>(time.Ticks() / TimeSpan::PerHour - FirstHour - ShiftHours, 0) / Hours));
}

Round Calendar::Current() const {
    return RoundAt(Now());
}

Round Calendar::StoredRound(int number) const {
    const int current = Current().Number;
    Round round = RoundNumbered(number > current ? current - 1 : number);
    round.Number = number;
    return round;
}

}
