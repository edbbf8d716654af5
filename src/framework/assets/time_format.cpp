#include "framework/assets/time_format.h"

#include "base/numbers.h"
#include "framework/assets/api/localizable_string.h"

namespace Harbix {

namespace {

struct Unit {
    int64_t ticks;
    LocalizableString name;
};
const Unit units[] = {{TimeSpan::PerDay, "DAY_SHORT"_text}, {TimeSpan::PerHour, "HR"_text},
    {TimeSpan::PerMinute, "MIN"_text}, {TimeSpan::PerSecond, "SEC"_text}};
// Indices of units.
constexpr size_t HourUnit = 1;
constexpr size_t SecondUnit = 3;

std::string WithUnit(int64_t number, size_t unit) {
    return Concat(number, units[unit].name.Localize());
}

}

Text FormatTime(TimeSpan span, TimeRangeDisplay rangeDisplay, bool lexicalDisplay) {
    span = std::max(span, TimeSpan());
    const int64_t parts[] = {span.Days(), span.Hours(), span.Minutes(), span.Seconds()};
    auto firstFrom = [&](size_t unit) {
        while (unit < SecondUnit && parts[unit] == 0) ++unit;
        return unit;
    };
    auto digits = [&](size_t from, int64_t first) {
        std::string text = Concat(first < 10 ? "0" : "", first);
        for (size_t unit = from + 1; unit <= SecondUnit; ++unit) {
            text += Concat(parts[unit] < 10 ? ":0" : ":", parts[unit]);
        }
        return text;
    };

    size_t largest = firstFrom(0);
    switch (rangeDisplay) {
        case TimeRangeDisplay::LONG: return digits(HourUnit, parts[HourUnit]);
        case TimeRangeDisplay::SUPER_SHORT: return WithUnit(parts[largest], largest);
        case TimeRangeDisplay::SHORT:
        case TimeRangeDisplay::SHORT_WITHOUT_ZEROES: {
            auto text = WithUnit(parts[largest], largest);
            if (largest == SecondUnit) return text;
            bool zeroes = rangeDisplay == TimeRangeDisplay::SHORT;
            size_t next = zeroes ? largest + 1 : firstFrom(largest + 1);
            return zeroes || parts[next] > 0 ? Concat(text, ' ', WithUnit(parts[next], next)) : text;
        }
        default: break;
    }
    size_t unit = rangeDisplay == TimeRangeDisplay::AUTOMATIC
        ? largest
        : size_t(rangeDisplay) - size_t(TimeRangeDisplay::DAYS);
    if (lexicalDisplay) {
        return WithUnit(int64_t(RoundEven(double(span.Ticks()) / double(units[unit].ticks))), unit);
    }
    return digits(unit, span.Ticks() / units[unit].ticks);
}

}
