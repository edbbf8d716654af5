/*
 * Lists the fields of the ban event, each with its number.
 */
#include "platform/network/api/records/banned_event.h"

namespace Kindrel {

RECORD(BannedEvent, BanType = 1, BannedUntilUtc = 2);

}
