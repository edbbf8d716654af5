/*
 * Turns a span into a clock text or into numbers with localized unit names. FormatTime splits the
 * span into parts in the same order as TimeUnits, so one index serves both arrays.
 */
#include "framework/assets/time_format.h"

#include "base/numbers.h"
#include "framework/assets/api/localizable_string.h"

namespace Harbix {

namespace {

struct Unit {
    int64_t ticks;
    LocalizableString name;
};
const Unit TimeUnits[] = {{TimeSpan::PerDay, "DAY_SHORT"_text}, {TimeSpan::PerHour, "HR"_text},
    {TimeSpan::PerMinute, "MIN"_text}, {TimeSpan::PerSecond, "SEC"_text}};
// Indices of units.
constexpr size_t HourUnit = 1;
constexpr size_t SecondUnit = 3;

std::string WithUnit(int64_t number, size_t unit) {
    return Concat(number, TimeUnits[unit].name.Localize());
}

}

Text FormatTime(TimeSpan span, TimeRangeDisplay rangeDisplay, bool lexicalDisplay) {
    span = std::max(span, TimeSpan());
    const int64_t parts[] = {span.Days(), span.Hours(), span.Minutes(), span.Seconds()};
    // Stops at the seconds even if they are 0, so an empty span still shows a unit.
    auto firstNonZero = [&](size_t unit) {
        while (unit < SecondUnit && parts[unit] == 0) ++unit;
        return unit;
    };
    auto clockText = [&](size_t from, int64_t first) {
        std::string text = Concat(first < 10 ? "0" : "", first);
        for (size_t unit = from + 1; unit <= SecondUnit; ++unit) {
            text += Concat(parts[unit] < 10 ? ":0" : ":", parts[unit]);
        }
        return text;
    };

    size_t largest = firstNonZero(0);
    switch (rangeDisplay) {
        case TimeRangeDisplay::LONG: return clockText(HourUnit, parts[HourUnit]);
        case TimeRangeDisplay::SUPER_SHORT: return WithUnit(parts[largest], largest);
        case TimeRangeDisplay::SHORT:
        case TimeRangeDisplay::SHORT_WITHOUT_ZEROES: {
            auto text = WithUnit(parts[largest], largest);
            if (largest == SecondUnit) return text;
            bool showsZeroes = rangeDisplay == TimeRangeDisplay::SHORT;
            // For 2 days, 0 hours and 5 minutes, SHORT takes the hours, while SHORT_WITHOUT_ZEROES
            // goes on to the minutes.
            size_t next = showsZeroes ? largest + 1 : firstNonZero(largest + 1);
            return showsZeroes || parts[next] > 0 ? Concat(text, ' ', WithUnit(parts[next], next)) : text;
        }
        default: break;
    }
    // DAYS to SECONDS become the indices 0 to 3, so their order must match TimeUnits.
    size_t unit = rangeDisplay == TimeRangeDisplay::AUTOMATIC
        ? largest
        : size_t(rangeDisplay) - size_t(TimeRangeDisplay::DAYS);
    if (lexicalDisplay) {
        // Rounds the whole span, not just its largest part: 40 hours in DAYS are 1.67 and give 2.
        return WithUnit(int64_t(RoundEven(double(span.Ticks()) / double(TimeUnits[unit].ticks))), unit);
    }
    // The first number also holds all larger units: 1 hour, 2 minutes and 3 seconds in MINUTES
    // give 62:03.
    return clockText(unit, span.Ticks() / TimeUnits[unit].ticks);
}

}
