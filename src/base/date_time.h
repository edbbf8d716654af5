// Points in time and time spans, in ticks of 100 ns. A DateTime counts them from the beginning of year 1. It
// also knows whether it is in UTC or in local time, but comparisons ignore this.
#pragma once
#include "base/text.h"

namespace Base {

class TimeSpan {
public:
    static constexpr int64_t PerMillisecond = 10'000;
    static constexpr int64_t PerSecond = 1000 * PerMillisecond;
    static constexpr int64_t PerMinute = 60 * PerSecond;
    static constexpr int64_t PerHour = 60 * PerMinute;
    static constexpr int64_t PerDay = 24 * PerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : _ticks(ticks) {}
    constexpr TimeSpan(int hours, int minutes, int seconds)
        : _ticks(hours * PerHour + minutes * PerMinute + seconds * PerSecond) {}

    // These round to milliseconds, and throw Overflow if the result is out of range.
    static TimeSpan FromDays(double days);
    static TimeSpan FromHours(double hours);
    static TimeSpan FromMinutes(double minutes);
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMilliseconds(double milliseconds);
    static constexpr TimeSpan Min() { return TimeSpan(std::numeric_limits<int64_t>::min()); }
    static constexpr TimeSpan Max() { return TimeSpan(std::numeric_limits<int64_t>::max()); }

    constexpr int64_t Ticks() const { return _ticks; }
    constexpr int Days() const { return int(_ticks / PerDay); }
    constexpr int Hours() const { return int(_ticks / PerHour % 24); }
    constexpr int Minutes() const { return int(_ticks / PerMinute % 60); }
    constexpr int Seconds() const { return int(_ticks / PerSecond % 60); }
    constexpr int Milliseconds() const { return int(_ticks / PerMillisecond % 1000); }
    constexpr double TotalDays() const { return double(_ticks) / PerDay; }
    constexpr double TotalHours() const { return double(_ticks) / PerHour; }
    constexpr double TotalMinutes() const { return double(_ticks) / PerMinute; }
    constexpr double TotalSeconds() const { return double(_ticks) / PerSecond; }
    constexpr double TotalMilliseconds() const { return double(_ticks) / PerMillisecond; }
    constexpr TimeSpan Duration() const { return _ticks < 0 ? -*this : *this; }

    std::string ToString() const;  // [-][d.]hh:mm:ss[.fffffff]
    static std::optional<TimeSpan> Parse(std::string_view text);

    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;
    // These throw Overflow if the result is out of range.
    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) {
        int64_t sum = 0;
        if (__builtin_add_overflow(a._ticks, b._ticks, &sum)) throw Overflow("Time span out of range");
        return TimeSpan(sum);
    }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) {
        int64_t rest = 0;
        if (__builtin_sub_overflow(a._ticks, b._ticks, &rest)) throw Overflow("Time span out of range");
        return TimeSpan(rest);
    }
    constexpr TimeSpan operator-() const { return TimeSpan() - *this; }

private:
    int64_t _ticks = 0;
};

// The names of months and days, in the order of the calendar. A week begins with Sunday.
struct DateNames {
    std::array<std::string_view, 12> months, shortMonths;
    std::array<std::string_view, 7> days, shortDays;
    std::string_view firstOfMonth = "1";  // as the day in a date
    std::string_view am = "AM", pm = "PM";
};
extern const DateNames englishDateNames;

enum class DateTimeKind : uint8_t { Unspecified = 0, Utc = 1, Local = 2 };

class DateTime {
public:
    static constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;
    static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999;

    constexpr DateTime() = default;  // the first moment of year 1
    // These throw OutOfRange outside the years 1 to 9999, and for a day that doesn't exist.
    constexpr explicit DateTime(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified)
        : _ticks(ticks), _kind(kind) {
        if (ticks < 0 || ticks > MaxTicks) throw OutOfRange("Date beyond the years 1 to 9999");
    }
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
        DateTimeKind kind = DateTimeKind::Unspecified);

    static constexpr DateTime Min() { return DateTime(); }
    static constexpr DateTime Max() { return DateTime(MaxTicks); }
    static DateTime UtcNow();  // by the device's clock
    static DateTime Now();
    static DateTime FromUnixSeconds(double seconds);

    constexpr int64_t Ticks() const { return _ticks; }
    constexpr DateTimeKind Kind() const { return _kind; }
    int Year() const;
    int Month() const;
    int Day() const;
    int DayOfWeek() const { return int((_ticks / TimeSpan::PerDay + 1) % 7); }  // 0 is Sunday
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    DateTime Date() const { return DateTime(_ticks - _ticks % TimeSpan::PerDay, _kind); }
    TimeSpan TimeOfDay() const { return TimeSpan(_ticks % TimeSpan::PerDay); }
    double UnixSeconds() const { return double(_ticks - UnixEpochTicks) / TimeSpan::PerSecond; }

    DateTime WithKind(DateTimeKind kind) const { return DateTime(_ticks, kind); }
    DateTime ToUniversalTime() const;  // an unspecified time counts as local
    DateTime ToLocalTime() const;  // an unspecified time counts as UTC

    // These throw OutOfRange outside the years 1 to 9999.
    DateTime Add(TimeSpan span) const;
    DateTime AddDays(double days) const { return Add(TimeSpan::FromDays(days)); }
    DateTime AddHours(double hours) const { return Add(TimeSpan::FromHours(hours)); }
    DateTime AddMinutes(double minutes) const { return Add(TimeSpan::FromMinutes(minutes)); }
    DateTime AddSeconds(double seconds) const { return Add(TimeSpan::FromSeconds(seconds)); }
    DateTime AddMilliseconds(double milliseconds) const {
        return Add(TimeSpan::FromMilliseconds(milliseconds));
    }
    DateTime AddMonths(int months) const;

    // Returns "2024-01-31T23:59:59.1234567Z", for example. A local time ends with its offset from UTC.
    // Parse returns it in UTC.
    std::string ToString() const;
    // The pattern consists of yyyy MM dd HH hh mm ss fff tt, d M H h, and literals, which are 'quoted'
    // or \escaped. MMM and ddd are names.
    std::string Format(std::string_view pattern, const DateNames& names = englishDateNames) const;
    // Reads the form of ToString. There may be fewer digits, a space instead of the T, or an offset; the
    // result is then in UTC. Also reads a date alone, the date of an HTTP header, and "01/31/2024
    // 23:59:59", as the invariant culture writes it.
    static std::optional<DateTime> Parse(std::string_view text);

    friend constexpr auto operator<=>(DateTime a, DateTime b) { return a._ticks <=> b._ticks; }
    friend constexpr bool operator==(DateTime a, DateTime b) { return a._ticks == b._ticks; }
    friend DateTime operator+(DateTime a, TimeSpan b) { return a.Add(b); }
    friend DateTime operator-(DateTime a, TimeSpan b) { return a.Add(-b); }
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan(a._ticks - b._ticks); }

private:
    int64_t _ticks = 0;
    DateTimeKind _kind = DateTimeKind::Unspecified;
};

inline size_t HashOf(const DateTime& t) {
    return std::hash<int64_t>()(t.Ticks());
}
inline size_t HashOf(const TimeSpan& t) {
    return std::hash<int64_t>()(t.Ticks());
}

}
