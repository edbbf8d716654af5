// Turns dates, durations and numbers into texts for the player. Dates are compared with the server's time.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

bool IsFutureTime(DateTime time);
Text FormattedTimeSince(std::optional<DateTime> date);  // "just now", "3 hours"; null: "some time"
// The next four expect a date in the player's time zone.
Text FormatShortDate(DateTime date);                 // "03/04/24"
Text ReadableFormatDatetime(DateTime date);          // "Monday, March 4"
Text FormatHourTime(DateTime date);                  // "18:05"
Text ReadableChatRoomFormatDatetime(DateTime date);  // "Today", "Yesterday", "Monday, March 4"

Text LongToMinutes(int64_t milliseconds);            // "02:05"; full hours are left out

// Returns `otherwise` if the text is empty or isn't a valid timestamp.
DateTime GetDateTimeFromTimestamp(const Text& unixSeconds, DateTime otherwise);

// "1,234,567". Languages that group digits with points get commas, too.
Text ToCommaFormatString(int64_t number);

}
