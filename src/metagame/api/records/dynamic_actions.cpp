/*
 * Registers the action records; derived ones list just their own field, since Type belongs to the
 * base.
 */
#include "metagame/api/records/dynamic_actions.h"

#include "metagame/api/enums/dynamic_actions.h"
#include "platform/foundation/api/records/inventory.h"

namespace Harbix {

RECORD(ChallengeAssignDynamicActionDto, ChallengeIds = 101);
RECORD(CreditInventoryDynamicActionDto, Credits = 101);
RECORD(DynamicActionBaseDto, Type = 1);
RECORD(RejectAdsMopubGdprDynamicActionDto);
RECORD(RewardInboxDynamicActionDto, Rewards = 101);
RECORD(SerializedDynamicActionResult, ActionData = 1, ResultData = 2);
// Wraps the list of results, so LocalTriggerDTO can refer to them through one Ref.
RECORD(SerializedDynamicActionsDto, Data = 1);

}
