/*
 * Fixes the numbers under which the fields of the inventory and storefront records are known, and
 * includes the definitions of types that the header only declares.
 */
#include "metagame/api/records/inventory.h"

#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(LexaroInventoryResponse, OwnedItems = 1, UserMetagameObjects = 2, State = 3);
RECORD(MetagameInventoryRequest, Keys = 1);
RECORD(UserMetagameObjectsResponse, UserMetagameObjects = 1);
RECORD(StorefrontEligibilityMapping, Mapping = 1, Rules = 2);
RECORD(StorefrontMappingEligibilityManifest, EligibilityManifest = 1);
RECORD(AdRewardsResponseDto, RequestId = 1, ReferenceId = 2);

}
