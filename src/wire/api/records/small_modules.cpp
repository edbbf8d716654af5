/*
 * Binds the members of the two records to the numbers that identify them in messages.
 */
#include "wire/api/records/small_modules.h"

#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/achievements.h"
#include "wire/api/enums/small_modules.h"

namespace Kindrel {

RECORD(UnauthorizedResponse, Type = 1, ExpiresOn = 2);
RECORD(PresenceDto, LastActivity = 1, Status = 2);

}
