/*
 * Defines the record types of three events and assigns numbers to their fields.
 */
#include "sdk/analytics/api/records/client_events.h"

namespace Kindrel {

RECORD(UserDataEvent, UserId = 1);

}

namespace Harbix {

RECORD(AnalyticsEvent, Timestamp = 101);
RECORD(MultipleDevicesDetectedEvent, QuellonToken = 1);

}
