#include "metagame/api/records/dynamic_actions.h"

#include "metagame/api/enums/dynamic_actions.h"
#include "platform/foundation/api/records/inventory.h"

namespace Harbix {

const RecordType ChallengeAssignDynamicActionDto::record = RecordType::Of<ChallengeAssignDynamicActionDto>("ChallengeAssignDynamicActionDto", &DynamicActionBaseDto::record, {
    {101, "ChallengeIds", &ChallengeAssignDynamicActionDto::ChallengeIds},
});

const RecordType CreditInventoryDynamicActionDto::record = RecordType::Of<CreditInventoryDynamicActionDto>("CreditInventoryDynamicActionDto", &DynamicActionBaseDto::record, {
    {101, "Credits", &CreditInventoryDynamicActionDto::Credits},
});

const RecordType DynamicActionBaseDto::record = RecordType::Of<DynamicActionBaseDto>("DynamicActionBaseDto", nullptr, {
    {1, "Type", &DynamicActionBaseDto::Type},
});

const RecordType RejectAdsMopubGdprDynamicActionDto::record = RecordType::Of<RejectAdsMopubGdprDynamicActionDto>("RejectAdsMopubGdprDynamicActionDto", &DynamicActionBaseDto::record, {});

const RecordType RewardInboxDynamicActionDto::record = RecordType::Of<RewardInboxDynamicActionDto>("RewardInboxDynamicActionDto", &DynamicActionBaseDto::record, {
    {101, "Rewards", &RewardInboxDynamicActionDto::Rewards},
});

const RecordType SerializedDynamicActionResult::record = RecordType::Of<SerializedDynamicActionResult>("SerializedDynamicActionResult", nullptr, {
    {1, "ActionData", &SerializedDynamicActionResult::ActionData},
    {2, "ResultData", &SerializedDynamicActionResult::ResultData},
});

const RecordType SerializedDynamicActionsDto::record = RecordType::Of<SerializedDynamicActionsDto>("SerializedDynamicActionsDto", nullptr, {
    {1, "Data", &SerializedDynamicActionsDto::Data},
});

}
