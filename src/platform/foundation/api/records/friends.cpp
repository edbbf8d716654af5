/*
 * Defines the field tables of the block list records, pairing each field with its number.
 */
#include "platform/foundation/api/records/friends.h"

#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

RECORD(BlockListIdsResponse, Ids = 1);
RECORD(BlockListRequest, BuddyId = 1, BuddyName = 2);

}
