#include "framework/mvvm/time_texts.h"

#include "base/culture.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

static Text Localized(const Text& key, const Text& otherwise) {
    auto texts = CommonServiceFactory::GetServiceIfExists<ILocalizationService>();
    return texts ? texts->GetLocalizedValue(key, otherwise) : otherwise;
}
bool IsFutureTime(DateTime time) { return time > Now(); }

Text FormattedTimeSince(std::optional<DateTime> date, const LocalizedTimeValues& units) {
    if (!date) return Localized("SOME_TIME", "some time");
    auto since = Now() - *date;
    if (since.TotalMinutes() < 1) return Localized("JUST_NOW", "just now");
    auto say = [](int count, const TimeUnitTexts& unit) -> Text {
        return Concat(count, ' ', count == 1 ? Localized(unit.key, unit.name) : Localized(unit.keys, unit.names));
    };
    int days = since.Days();
    if (days >= 365) return say(days / 365, units.year);
    if (days >= 30) return say(days / 30, units.month);
    if (days >= 14) return say(days / 7, units.week);
    if (days >= 1) return say(days, units.day);
    return since.Hours() >= 1 ? say(since.Hours(), units.hour) : say(since.Minutes(), units.minute);
}

Text ReadableFormatDatetime(DateTime date) { return Culture::Current().Date(date, Localized("READABLE_DATE_FORMAT", "dddd, MMMM d")); }
Text FormatHourTime(DateTime date) { return Culture::Current().Date(date, Localized("DIGITAL_HOUR_FORMAT", "HH:mm")); }

Text ReadableChatRoomFormatDatetime(DateTime date) {
    auto today = Now().ToLocalTime().Date();
    if (date.Date() == today) return Localized("CHATROOM_TODAY", "Today");
    if (date.Date() == today.AddDays(-1)) return Localized("CHATROOM_YESTERDAY", "Yesterday");
    return ReadableFormatDatetime(date);
}

Text LongToMinutes(int64_t milliseconds) {
    auto seconds = std::max<int64_t>(milliseconds, 0) / 1000;
    return FormatInvariant("{0:D2}:{1:D2}", seconds / 60 % 60, seconds % 60);
}

DateTime GetDateTimeFromTimestamp(const Text& unixSeconds, DateTime otherwise) {
    if (unixSeconds.Empty()) return otherwise;
    constexpr auto mostSeconds = (DateTime::MaxTicks - DateTime::UnixEpochTicks) / TimeSpan::PerSecond;
    auto seconds = ParseNumber<int64_t>(unixSeconds);
    if (seconds && *seconds <= mostSeconds && *seconds >= -DateTime::UnixEpochTicks / TimeSpan::PerSecond) {
        return DateTime(DateTime::UnixEpochTicks + *seconds * TimeSpan::PerSecond, DateTimeKind::Utc);
    }
    Log::Warn("Failed to parse DateTime", {{"timestamp", unixSeconds}});
    return otherwise;
}

Text ToCommaFormatString(int64_t number) {
    auto text = Culture::Current().Number(number, "N0");
    std::ranges::replace(text, '.', ',');
    return text;
}

}
