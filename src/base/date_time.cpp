/*
 * Builds, converts, reads and writes points in time and time spans, each held as an int64_t count
 * of ticks. Calendar work goes through std::chrono: ToCalendarDate turns ticks into a date and
 * TicksOfDay turns a date into ticks, both shifted by UnixEpochDay. The Parse methods take the
 * text apart from the front with a Reader and return nullopt for what they refuse, whereas
 * constructors and arithmetic throw. Conversions between UTC and local time ask the system for the
 * offset whenever they need one, so they follow the device's current time zone.
 */
#include "base/date_time.h"

#include "base/simulated_time.h"

namespace Base {

// ---- TimeSpan ----

static TimeSpan FromUnit(double count, double ticksPerUnit) {
    // Halves round away from zero. The way back to ticks is repeated on integers below, so that
    // the result is an exact multiple of a millisecond: FromSeconds(1.0006) gives 1000.6, then
    // 1001, then 10,010,000 ticks.
    double milliseconds = std::round(count * (ticksPerUnit / TimeSpan::PerMillisecond));
    double ticks = milliseconds * TimeSpan::PerMillisecond;
    constexpr double maxTicks = 9.2233720368547e18;  // just below the largest int64_t
    // The negated comparison also catches NaN, for which `<` is false. Casting NaN or an infinity
    // to int64_t would be undefined.
    if (!(std::abs(ticks) < maxTicks)) throw Overflow("Time span out of range");
    return TimeSpan(int64_t(milliseconds) * TimeSpan::PerMillisecond);
}
TimeSpan TimeSpan::FromDays(double n) {
    return FromUnit(n, PerDay);
}
TimeSpan TimeSpan::FromHours(double n) {
    return FromUnit(n, PerHour);
}
TimeSpan TimeSpan::FromMinutes(double n) {
    return FromUnit(n, PerMinute);
}
TimeSpan TimeSpan::FromSeconds(double n) {
    return FromUnit(n, PerSecond);
}
TimeSpan TimeSpan::FromMilliseconds(double n) {
    return FromUnit(n, PerMillisecond);
}

std::string TimeSpan::ToString() const {
    // Negating the smallest int64_t would overflow, so the magnitude is formed in unsigned
    // arithmetic, where it comes out as 2^63.
    uint64_t ticks = _ticks < 0 ? 0 - uint64_t(_ticks) : uint64_t(_ticks);
    char text[64];
    int n = 0;
    if (_ticks < 0) n += snprintf(text + n, 8, "-");
    // Days, like the fraction below, are left out when they are 0: 26 hours give "1.02:00:00", 2
    // hours "02:00:00".
    if (uint64_t days = ticks / PerDay) n += snprintf(text + n, 24, "%llu.", (unsigned long long)days);
    n += snprintf(text + n, 16, "%02d:%02d:%02d", int(ticks / PerHour % 24), int(ticks / PerMinute % 60),
        int(ticks / PerSecond % 60));
    if (int fraction = int(ticks % PerSecond)) snprintf(text + n, 16, ".%07d", fraction);
    return text;
}

// ---- Reading ----

namespace {

// Reads a text from its start. Each method removes from `rest` what it reads, and returns false if the text
// doesn't match.
struct Reader {
    std::string_view rest;

    bool ReadChar(char c) {
        if (rest.empty() || rest[0] != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    // Reads a number of `minDigits` to `maxDigits` digits.
    bool ReadNumber(int& value, size_t minDigits, size_t maxDigits) {
        size_t n = 0;
        value = 0;
        // Digits beyond maxDigits stay in `rest`, which is how "+0100" splits into 01 and 00.
        while (n < maxDigits && n < rest.size() && rest[n] >= '0' && rest[n] <= '9') {
            value = value * 10 + (rest[n] - '0');
            ++n;
        }
        rest.remove_prefix(n);
        return n >= minDigits;
    }
    // Reads the digits after a decimal point, as ticks. Digits after the seventh are dropped.
    bool ReadFraction(int64_t& ticks) {
        ticks = 0;
        size_t n = 0;
        for (; n < rest.size() && rest[n] >= '0' && rest[n] <= '9'; ++n) {
            if (n < 7) ticks = ticks * 10 + (rest[n] - '0');
        }
        // Fills up to seven digits, so ".5" becomes 5,000,000 ticks.
        for (size_t i = n; i < 7; ++i) ticks *= 10;
        rest.remove_prefix(n);
        return n > 0;
    }
};

}

// What the first number means depends on the character after it: "3" is three days, "3.04:05"
// three days, four hours and five minutes, and "3:04" three hours and four minutes.
std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    Reader r{text};
    bool negative = r.ReadChar('-');
    int first = 0, hours = 0, minutes = 0, seconds = 0, days = 0;
    int64_t fraction = 0;
    if (!r.ReadNumber(first, 1, 8)) return std::nullopt;
    if (r.rest.empty()) {
        days = first;
    } else {
        if (r.ReadChar('.')) {
            days = first;
            if (!r.ReadNumber(hours, 1, 2)) return std::nullopt;
        } else {
            hours = first;
        }
        if (!r.ReadChar(':') || !r.ReadNumber(minutes, 1, 2)) return std::nullopt;
        if (r.ReadChar(':') && !r.ReadNumber(seconds, 1, 2)) return std::nullopt;
        if (r.ReadChar('.') && !r.ReadFraction(fraction)) return std::nullopt;
    }
    if (!r.rest.empty() || hours > 23 || minutes > 59 || seconds > 59) return std::nullopt;
    // Eight digits of days reach 8.64e19 ticks, beyond int64_t. The wide type also lets the sign
    // be applied before the range check, which the smallest span needs: its magnitude is one more
    // than the largest int64_t.
    __int128 ticks =
        __int128(days) * PerDay + hours * PerHour + minutes * PerMinute + seconds * PerSecond + fraction;
    if (negative) ticks = -ticks;
    return ticks == int64_t(ticks) ? std::optional(TimeSpan(int64_t(ticks))) : std::nullopt;
}

// ---- DateTime ----

const DateNames englishDateNames = {
    {"January", "February", "March", "April", "May", "June", "July", "August", "September", "October",
        "November", "December"},
    {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"},
    {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"},
    {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"},
};

namespace {

using Days = std::chrono::sys_days;
// The day number of 1970-01-01 counted from 0001-01-01, which is 719,162. It links the days of
// std::chrono, which start in 1970, with ticks, which start in year 1.
constexpr int64_t UnixEpochDay = DateTime::UnixEpochTicks / TimeSpan::PerDay;

std::chrono::year_month_day ToCalendarDate(int64_t ticks) {
    return Days(std::chrono::days(ticks / TimeSpan::PerDay - UnixEpochDay));
}

int64_t TicksOfDay(int year, int month, int day) {
    std::chrono::year_month_day date{
        std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    // date.ok() refuses days such as 2023-02-29 but accepts years that a DateTime can't hold,
    // hence the separate test of the year.
    if (year < 1 || year > 9999 || !date.ok()) {
        throw OutOfRange(Concat("There is no day ", year, "-", month, "-", day));
    }
    return (Days(date).time_since_epoch().count() + UnixEpochDay) * TimeSpan::PerDay;
}

// Returns the offset in force at that moment, daylight saving time included, positive east of UTC.
// Given a local time instead, it may answer for the wrong side of a clock change.
int64_t LocalOffsetTicks(int64_t utcTicks) {
    time_t seconds = (utcTicks - DateTime::UnixEpochTicks) / TimeSpan::PerSecond;
    tm local{};
    tzset();  // the device's time zone may have changed
    localtime_r(&seconds, &local);
    return local.tm_gmtoff * TimeSpan::PerSecond;
}

}

DateTime::DateTime(
    int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind)
    : _kind(kind) {
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || millisecond < 0 ||
        millisecond > 999) {
        throw OutOfRange("Time of day out of range");
    }
    // With the time of day below 24 hours and the year limited by TicksOfDay, the sum can't leave
    // 0 to MaxTicks, so it isn't tested again.
    _ticks = TicksOfDay(year, month, day) + TimeSpan(hour, minute, second).Ticks() +
        millisecond * TimeSpan::PerMillisecond;
}

DateTime DateTime::UtcNow() {
    // A simulated time takes precedence over the system clock. Now gets it too, as it starts from
    // UtcNow.
    if (auto elapsed = SimulatedTime::Elapsed()) return SimulatedTime::Beginning() + *elapsed;
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(UnixEpochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100,
        DateTimeKind::Utc);
}
DateTime DateTime::Now() {
    return UtcNow().ToLocalTime();
}

DateTime DateTime::FromUnixSeconds(double seconds) {
    // AddSeconds rounds to whole milliseconds, so finer fractions are lost.
    return DateTime(UnixEpochTicks, DateTimeKind::Utc).AddSeconds(seconds);
}

int DateTime::Year() const {
    return int(ToCalendarDate(_ticks).year());
}
int DateTime::Month() const {
    return int(unsigned(ToCalendarDate(_ticks).month()));
}
int DateTime::Day() const {
    return int(unsigned(ToCalendarDate(_ticks).day()));
}

DateTime DateTime::ToUniversalTime() const {
    if (_kind == DateTimeKind::Utc) return *this;
    // LocalOffsetTicks needs a time in UTC, which isn't known yet. The first call returns an estimate, the
    // second one the offset that is valid at the moment itself.
    int64_t utc = _ticks - LocalOffsetTicks(_ticks);
    // Take a zone that goes from +01:00 to +02:00 at 01:00 UTC, and 01:30 local time on that day.
    // The first call reads this as 01:30 UTC and returns +2, so the estimate is 23:30 UTC of the
    // day before. There the offset is +1, which gives the right 00:30 UTC.
    utc = _ticks - LocalOffsetTicks(utc);
    // Near the ends of the range the offset can push the result outside. Clamping keeps the
    // conversion from throwing there.
    return DateTime(std::clamp<int64_t>(utc, 0, MaxTicks), DateTimeKind::Utc);
}
DateTime DateTime::ToLocalTime() const {
    if (_kind == DateTimeKind::Local) return *this;
    return DateTime(std::clamp<int64_t>(_ticks + LocalOffsetTicks(_ticks), 0, MaxTicks), DateTimeKind::Local);
}

DateTime DateTime::Add(TimeSpan span) const {
    int64_t ticks;
    // A plain signed sum would be undefined on overflow. With -1, this case ends in the same
    // OutOfRange as other results beyond the range.
    if (__builtin_add_overflow(_ticks, span.Ticks(), &ticks)) ticks = -1;  // the constructor throws
    return DateTime(ticks, _kind);
}

DateTime DateTime::AddMonths(int months) const {
    auto date = ToCalendarDate(_ticks);
    auto target = date.year() / date.month() + std::chrono::months(months);
    // A day that the target month lacks becomes its last day: 2024-01-31 plus one month is
    // 2024-02-29. Adding and then subtracting the same months therefore needn't lead back to the
    // start.
    auto lastDay = unsigned((target / std::chrono::last).day());
    int day = int(std::min(lastDay, unsigned(date.day())));
    int64_t dayTicks = TicksOfDay(int(target.year()), int(unsigned(target.month())), day);
    return DateTime(dayTicks + _ticks % TimeSpan::PerDay, _kind);
}

std::string DateTime::ToString() const {
    auto text = Format("yyyy-MM-ddTHH:mm:ss.fffffff");
    if (_kind == DateTimeKind::Utc) text += "Z";
    if (_kind == DateTimeKind::Local) {
        // The sign is written apart from the hours, because -30 minutes divided by 60 would give 0
        // and lose it.
        int minutes = int((_ticks - ToUniversalTime()._ticks) / TimeSpan::PerMinute);
        char offset[16];
        snprintf(offset, sizeof offset, "%c%02d:%02d", minutes < 0 ? '-' : '+', std::abs(minutes) / 60,
            std::abs(minutes) % 60);
        text += offset;
    }
    return text;
}

std::string DateTime::Format(std::string_view pattern, const DateNames& names) const {
    std::string out;
    auto addNumber = [&](int value, size_t width) {
        auto digits = std::to_string(value);
        if (digits.size() < width) out.append(width - digits.size(), '0');
        out += digits;
    };
    auto addText = [&](std::string_view name) { out += name; };
    // Each round takes a run of equal characters, whose length selects the form: in January "M"
    // gives 1, "MM" 01 and "MMM" Jan. `i` is already past the run when the switch starts, which
    // the backslash and quote cases have to undo.
    for (size_t i = 0; i < pattern.size();) {
        char c = pattern[i];
        size_t count = 1;
        while (i + count < pattern.size() && pattern[i + count] == c) ++count;
        i += count;
        switch (c) {
            case 'y': addNumber(count <= 2 ? Year() % 100 : Year(), count); break;
            case 'M':
                if (count <= 2) {
                    addNumber(Month(), count);
                } else {
                    addText(count == 3 ? names.shortMonths[Month() - 1] : names.months[Month() - 1]);
                }
                break;
            case 'd':
                // Only a single "d" uses firstOfMonth, so a language can write the first day in
                // its own way while "dd" stays "01".
                if (count == 1 && Day() == 1) {
                    addText(names.firstOfMonth);
                } else if (count <= 2) {
                    addNumber(Day(), count);
                } else {
                    addText(count == 3 ? names.shortDays[DayOfWeek()] : names.days[DayOfWeek()]);
                }
                break;
            case 'H': addNumber(Hour(), count); break;
            // Maps 0 and 12 to 12, and 13 to 1.
            case 'h': addNumber((Hour() + 11) % 12 + 1, count); break;
            case 'm': addNumber(Minute(), count); break;
            case 's': addNumber(Second(), count); break;
            case 't': addText((Hour() < 12 ? names.am : names.pm).substr(0, count)); break;
            case 'f': {
                char digits[8];
                snprintf(digits, sizeof digits, "%07d", int(_ticks % TimeSpan::PerSecond));
                // Cuts the digits instead of rounding, so "fff" shows 0.9999999 s as 999 and needs
                // no carry into the seconds.
                out.append(digits, std::min<size_t>(count, 7));
                break;
            }
            case '\\':  // the next character stands for itself
                // Steps back to just after the first backslash; the unsigned wraparound cancels
                // out. Of two backslashes in a row, the second is thus the literal character.
                i += 1 - count;  // only the first backslash of a row counts
                addText(pattern.substr(i, 1));
                ++i;
                break;
            case '\'': {  // a literal up to the next quote
                i += 1 - count;  // only the first quote of a row counts
                // A quote that isn't closed runs to the end of the pattern, and two quotes in a
                // row add nothing.
                size_t end = std::min(pattern.find('\'', i), pattern.size());
                out += pattern.substr(i, end - i);
                i = std::min(end + 1, pattern.size());
                break;
            }
            default: out.append(count, c);
        }
    }
    return out;
}

// Reads the date of an HTTP header, such as "Sun, 06 Nov 1994 08:49:37 GMT".
static std::optional<DateTime> ParseHttpDate(std::string_view text) {
    // Skips the weekday, the comma and the space unread; the rest alone decides the date.
    Reader r{text.substr(std::min<size_t>(5, text.size()))};
    int day, year, hour, minute, second, month = 0;
    if (!r.ReadNumber(day, 1, 2) || !r.ReadChar(' ')) return std::nullopt;
    while (month < 12 && !r.rest.starts_with(englishDateNames.shortMonths[month])) ++month;
    if (month == 12) return std::nullopt;
    r.rest.remove_prefix(3);
    if (!r.ReadChar(' ') || !r.ReadNumber(year, 4, 4)) return std::nullopt;
    if (!r.ReadChar(' ') || !r.ReadNumber(hour, 2, 2)) return std::nullopt;
    if (!r.ReadChar(':') || !r.ReadNumber(minute, 2, 2)) return std::nullopt;
    if (!r.ReadChar(':') || !r.ReadNumber(second, 2, 2)) return std::nullopt;
    if (r.rest != " GMT") return std::nullopt;
    return DateTime(year, month + 1, day, hour, minute, second, 0, DateTimeKind::Utc);
}

// The try block spans the whole function, so an impossible day or time, or a result that its
// offset pushes out of range, gives nullopt just as malformed text does. ParseHttpDate relies on
// this too.
std::optional<DateTime> DateTime::Parse(std::string_view text) try {
    if (text.size() > 4 && text[3] == ',') return ParseHttpDate(text);
    Reader r{text};
    int year, month, day, hour = 0, minute = 0, second = 0;
    int64_t fraction = 0;
    // "2024-01-31" or "01/31/2024"
    bool hasDate = text.find('/') == text.npos ? r.ReadNumber(year, 4, 4) && r.ReadChar('-') &&
            r.ReadNumber(month, 1, 2) && r.ReadChar('-') && r.ReadNumber(day, 1, 2)
                                               : r.ReadNumber(month, 1, 2) && r.ReadChar('/') &&
            r.ReadNumber(day, 1, 2) && r.ReadChar('/') && r.ReadNumber(year, 4, 4);
    if (!hasDate) return std::nullopt;
    if (r.rest.empty()) return DateTime(year, month, day);
    if (!r.ReadChar('T') && !r.ReadChar(' ')) return std::nullopt;
    if (!r.ReadNumber(hour, 1, 2) || !r.ReadChar(':') || !r.ReadNumber(minute, 2, 2)) return std::nullopt;
    if (r.ReadChar(':') && !r.ReadNumber(second, 2, 2)) return std::nullopt;
    if (r.ReadChar('.') && !r.ReadFraction(fraction)) return std::nullopt;
    DateTime time = DateTime(year, month, day, hour, minute, second) + TimeSpan(fraction);
    if (r.rest.empty()) return time;
    if (r.rest == "Z") return time.WithKind(DateTimeKind::Utc);
    // An offset from UTC: "+01:00" or "+0100".
    int sign = 0;
    if (r.ReadChar('+')) {
        sign = 1;
    } else if (r.ReadChar('-')) {
        sign = -1;
    }
    int hours, minutes = 0;
    if (!sign || !r.ReadNumber(hours, 2, 2)) return std::nullopt;
    // The colon is optional, so the result is ignored.
    r.ReadChar(':');
    if (!r.ReadNumber(minutes, 2, 2) || !r.rest.empty()) return std::nullopt;
    // The offset tells how far the written time is ahead of UTC, so it is subtracted:
    // 23:59:59+02:30 becomes 21:29:59. The sign goes to hours and minutes alike; otherwise -02:30
    // would count as -01:30.
    return (time - TimeSpan(sign * hours, sign * minutes, 0)).WithKind(DateTimeKind::Utc);
} catch (const OutOfRange&) {
    return std::nullopt;
}

}
