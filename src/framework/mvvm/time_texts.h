// Times and numbers as players read them. "Now" is the server's time.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

bool IsFutureTime(DateTime time);
Text FormattedTimeSince(std::optional<DateTime> date);  // "just now", "3 hours", "some time"
Text ReadableFormatDatetime(DateTime date);          // "Monday, March 4"
Text FormatHourTime(DateTime date);                  // "18:05"
Text ReadableChatRoomFormatDatetime(DateTime date);  // "Today", "Yesterday", "Monday, March 4"
Text LongToMinutes(int64_t milliseconds);            // "02:05", without hours

DateTime GetDateTimeFromTimestamp(const Text& unixSeconds, DateTime otherwise);

// "1,234,567": with commas in every language that groups with points.
Text ToCommaFormatString(int64_t number);

}
