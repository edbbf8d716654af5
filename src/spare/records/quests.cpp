/*
 * Sets up the descriptors for quest definitions, progress and the requests and responses around
 * them. Ordinary structs go through RECORD, while the two template specializations at the end
 * build theirs directly with RecordType::Of.
 */
#include "spare/records/quests.h"

#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prerequisites.h"
#include "wire/api/records/objectives.h"

namespace Kindrel {

RECORD(ActivateQuestsRequest, Keys = 1);
RECORD(ActivateQuestsResponse, Activated = 1, Errors = 2);
RECORD(ClaimQuestMilestoneResponse, Inventory = 1);
RECORD(CompleteQuestResponse, Inventory = 1, ActivatedQuests = 2);
RECORD(QuestMilestone, Id = 1, RequiredValue = 2, CommodityRewards = 3, RequiredValueMax = 4);
RECORD(QuestDto, Key = 1, Objectives = 2, Triggers = 3, CommodityRewards = 4, Group = 5, PublishEndDate = 6,
    EnableDate = 7, DisableDate = 8, Repeatable = 9, RecurrencePeriod = 10, IsAssignable = 11,
    Milestones = 12);
RECORD(QuestGroupDto, Key = 1);
RECORD(QuestProgressDto, ObjectiveProgress = 1, Expiration = 2);
RECORD(ReadyToClaimQuestMilestonesRequest, Keys = 1);
RECORD(ReadyToClaimQuestMilestonesResponse, ReadyToClaimMilestones = 1);
RECORD(ReadyToClaimQuestsRequest, Keys = 1);
RECORD(ReadyToClaimQuestsResponse, ReadyToClaim = 1);

// Written out because the comma between the template arguments would split them into two arguments
// of a RECORD macro. Within the initializer, the bare name QuestManifestResponse means this
// specialization.
const RecordType QuestManifestResponse<QuestDto, QuestGroupDto>::record =
    RecordType::Of<QuestManifestResponse>(
        "QuestManifestResponse", {RECORD_FIELDS(QuestManifestResponse, Quests = 1, Version = 2, Groups = 3)});

// The name passed as text has no template argument, so it stays the same whatever progress type
// the specialization is for.
const RecordType QuestStatusResponse<QuestProgressDto>::record =
    RecordType::Of<QuestStatusResponse>("QuestStatusResponse",
        {RECORD_FIELDS(
            QuestStatusResponse, Completed = 1, ReadyToClaim = 2, Active = 3, ReadyToClaimMilestone = 4)});

}
