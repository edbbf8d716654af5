/*
 * Turns times, durations and numbers into text for display, and Unix timestamps into times. Words
 * and date patterns are localized, and dates and numbers follow the current culture, while minutes
 * and seconds are formatted the same way everywhere.
 */
#include "framework/mvvm/time_texts.h"

#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"

namespace Harbix {

bool IsFutureTime(DateTime time) {
    return time > Now();
}

Text FormattedTimeSince(std::optional<DateTime> date) {
    if (!date) return "SOME_TIME"_text.Localize();
    auto since = Now() - *date;
    // A date in the future gives a negative span, so it ends here, too.
    if (since.TotalMinutes() < 1) return "JUST_NOW"_text.Localize();
    auto withUnit = [](int count, const LocalizableString& one, const LocalizableString& many) -> Text {
        return Concat(count, ' ', (count == 1 ? one : many).Localize());
    };
    // The largest fitting unit wins, and the rest is cut off: 45 days give 1 month, 20 days give 2
    // weeks, and 13 days are still counted in days.
    int days = since.Days();
    if (days >= 365) return withUnit(days / 365, "YEAR"_text, "YEARS"_text);
    if (days >= 30) return withUnit(days / 30, "MONTH"_text, "MONTHS"_text);
    if (days >= 14) return withUnit(days / 7, "WEEK"_text, "WEEKS"_text);
    if (days >= 1) return withUnit(days, "DAY"_text, "DAYS"_text);
    if (since.Hours() >= 1) return withUnit(since.Hours(), "HOUR"_text, "HOURS"_text);
    return withUnit(since.Minutes(), "MINUTE"_text, "MINUTES"_text);
}

Text FormatShortDate(DateTime date) {
    return Culture::Current().FormatDate(date, "MATCHHISTORY_DATE_FORMAT"_text.Localize());
}
Text ReadableFormatDatetime(DateTime date) {
    return Culture::Current().FormatDate(date, "READABLE_DATE_FORMAT"_text.Localize());
}
Text FormatHourTime(DateTime date) {
    return Culture::Current().FormatDate(date, "DIGITAL_HOUR_FORMAT"_text.Localize());
}

Text ReadableChatRoomFormatDatetime(DateTime date) {
    // The date isn't converted, so it must already be in local time to match this day.
    auto today = Now().ToLocalTime().Date();
    if (date.Date() == today) return "CHATROOM_TODAY"_text.Localize();
    if (date.Date() == today.AddDays(-1)) return "CHATROOM_YESTERDAY"_text.Localize();
    return ReadableFormatDatetime(date);
}

Text LongToMinutes(int64_t milliseconds) {
    // Negative durations count as zero. Whole hours are dropped: 3,725,000 ms are 62 minutes and 5
    // seconds, which gives "02:05".
    auto seconds = std::max<int64_t>(milliseconds, 0) / 1000;
    return FormatInvariant("{0:D2}:{1:D2}", seconds / 60 % 60, seconds % 60);
}

DateTime GetDateTimeFromTimestamp(const Text& unixSeconds, DateTime otherwise) {
    if (unixSeconds.Empty()) return otherwise;
    // Checking the range in seconds first keeps the multiplication below from overflowing and the
    // result within what DateTime can hold.
    constexpr int64_t minSeconds = -DateTime::UnixEpochTicks / TimeSpan::PerSecond;
    constexpr int64_t maxSeconds = (DateTime::MaxTicks - DateTime::UnixEpochTicks) / TimeSpan::PerSecond;
    auto seconds = ParseNumber<int64_t>(unixSeconds);
    if (seconds && *seconds >= minSeconds && *seconds <= maxSeconds) {
        return DateTime(DateTime::UnixEpochTicks + *seconds * TimeSpan::PerSecond, DateTimeKind::Utc);
    }
    Log::Warn("Failed to parse DateTime", {{"timestamp", unixSeconds}});
    return otherwise;
}

Text ToCommaFormatString(int64_t number) {
    auto text = Culture::Current().FormatNumber(number, "N0");
    // N0 has no decimals, so a dot can only separate groups: "1.234.567" becomes "1,234,567".
    std::ranges::replace(text, '.', ',');
    return text;
}

}
