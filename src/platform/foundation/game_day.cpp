#include "platform/foundation/game_day.h"

namespace Kindrel {

// How far standard time is ahead of UTC. Summer time is an hour more, in January or in July.
static int64_t StandardTimeOffset() {
    const int year = Now().Year();
    auto offsetIn = [&](int month) {
        const DateTime date(year, month, 1, 0, 0, 0, 0, DateTimeKind::Utc);
        return (date.ToLocalTime() - date).Ticks();
    };
    return std::min(offsetIn(1), offsetIn(7));
}

int DayNumber(DateTime time) {
    return int((time.Ticks() + StandardTimeOffset()) / TimeSpan::PerDay);
}

DateTime StartOfDay(int day) {
    const int64_t ticks = day * TimeSpan::PerDay - StandardTimeOffset();
    // East of UTC, day 0 begins before the first possible date. A damaged database may contain it.
    return DateTime(std::max<int64_t>(ticks, 0), DateTimeKind::Utc);
}

DateTime Today() {
    return DateTime(DayNumber() * TimeSpan::PerDay, DateTimeKind::Utc);
}

}
