// The game's days, for everything that players get once a day. Client and server share them.
//
// Each day begins at midnight in this computer's standard time, so in summer at 1:00. That is the same time
// of day all year, because clients expect the next puzzle 24 hours after the last one. When the computer
// travels, today can become yesterday again, as after a corrected clock.
#pragma once
#include "platform/foundation/clock.h"

namespace Kindrel {

int DayNumber(DateTime time = Now());  // day 0 was a Monday
DateTime StartOfDay(int day);  // UTC
// Today's date at 0:00. It names the day in texts and ids, but isn't the moment at which the day begins.
DateTime Today();

}
