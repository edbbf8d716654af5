/*
 * Gives the cost and reward records their names and numbered fields.
 */
#include "metagame/api/records/costs.h"

#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

RECORD(CommodityCost, Key = 1, Amount = 2);
RECORD(LexaroReferenceType);
RECORD(RewardsGrantedDomainEvent, GrantedRewards = 1);

}
