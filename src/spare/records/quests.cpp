#include "spare/records/quests.h"

#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prerequisites.h"
#include "wire/api/records/objectives.h"

namespace Kindrel {

const RecordType ActivateQuestsRequest::record = RecordType::Of<ActivateQuestsRequest>("ActivateQuestsRequest", nullptr, {
    {1, "Keys", &ActivateQuestsRequest::Keys},
});

const RecordType ActivateQuestsResponse::record = RecordType::Of<ActivateQuestsResponse>("ActivateQuestsResponse", nullptr, {
    {1, "Activated", &ActivateQuestsResponse::Activated},
    {2, "Errors", &ActivateQuestsResponse::Errors},
});

const RecordType ClaimQuestMilestoneResponse::record = RecordType::Of<ClaimQuestMilestoneResponse>("ClaimQuestMilestoneResponse", nullptr, {
    {1, "Inventory", &ClaimQuestMilestoneResponse::Inventory},
});

const RecordType CompleteQuestResponse::record = RecordType::Of<CompleteQuestResponse>("CompleteQuestResponse", nullptr, {
    {1, "Inventory", &CompleteQuestResponse::Inventory},
    {2, "ActivatedQuests", &CompleteQuestResponse::ActivatedQuests},
});

const RecordType QuestMilestone::record = RecordType::Of<QuestMilestone>("QuestMilestone", nullptr, {
    {1, "Id", &QuestMilestone::Id},
    {2, "RequiredValue", &QuestMilestone::RequiredValue},
    {3, "CommodityRewards", &QuestMilestone::CommodityRewards},
    {4, "RequiredValueMax", &QuestMilestone::RequiredValueMax},
});

const RecordType QuestDto::record = RecordType::Of<QuestDto>("QuestDto", nullptr, {
    {1, "Key", &QuestDto::Key},
    {2, "Objectives", &QuestDto::Objectives},
    {3, "Triggers", &QuestDto::Triggers},
    {4, "CommodityRewards", &QuestDto::CommodityRewards},
    {5, "Group", &QuestDto::Group},
    {6, "PublishEndDate", &QuestDto::PublishEndDate},
    {7, "EnableDate", &QuestDto::EnableDate},
    {8, "DisableDate", &QuestDto::DisableDate},
    {9, "Repeatable", &QuestDto::Repeatable},
    {10, "RecurrencePeriod", &QuestDto::RecurrencePeriod},
    {11, "IsAssignable", &QuestDto::IsAssignable},
    {12, "Milestones", &QuestDto::Milestones},
});

const RecordType QuestGroupDto::record = RecordType::Of<QuestGroupDto>("QuestGroupDto", nullptr, {
    {1, "Key", &QuestGroupDto::Key},
});

const RecordType QuestProgressDto::record = RecordType::Of<QuestProgressDto>("QuestProgressDto", nullptr, {
    {1, "ObjectiveProgress", &QuestProgressDto::ObjectiveProgress},
    {2, "Expiration", &QuestProgressDto::Expiration},
});

const RecordType ReadyToClaimQuestMilestonesRequest::record = RecordType::Of<ReadyToClaimQuestMilestonesRequest>("ReadyToClaimQuestMilestonesRequest", nullptr, {
    {1, "Keys", &ReadyToClaimQuestMilestonesRequest::Keys},
});

const RecordType ReadyToClaimQuestMilestonesResponse::record = RecordType::Of<ReadyToClaimQuestMilestonesResponse>("ReadyToClaimQuestMilestonesResponse", nullptr, {
    {1, "ReadyToClaimMilestones", &ReadyToClaimQuestMilestonesResponse::ReadyToClaimMilestones},
});

const RecordType ReadyToClaimQuestsRequest::record = RecordType::Of<ReadyToClaimQuestsRequest>("ReadyToClaimQuestsRequest", nullptr, {
    {1, "Keys", &ReadyToClaimQuestsRequest::Keys},
});

const RecordType ReadyToClaimQuestsResponse::record = RecordType::Of<ReadyToClaimQuestsResponse>("ReadyToClaimQuestsResponse", nullptr, {
    {1, "ReadyToClaim", &ReadyToClaimQuestsResponse::ReadyToClaim},
});

const RecordType QuestManifestResponse<QuestDto, QuestGroupDto>::record = RecordType::Of<QuestManifestResponse<QuestDto, QuestGroupDto>>("QuestManifestResponse", nullptr, {
    {1, "Quests", &QuestManifestResponse<QuestDto, QuestGroupDto>::Quests},
    {2, "Version", &QuestManifestResponse<QuestDto, QuestGroupDto>::Version},
    {3, "Groups", &QuestManifestResponse<QuestDto, QuestGroupDto>::Groups},
});

const RecordType QuestStatusResponse<QuestProgressDto>::record = RecordType::Of<QuestStatusResponse<QuestProgressDto>>("QuestStatusResponse", nullptr, {
    {1, "Completed", &QuestStatusResponse<QuestProgressDto>::Completed},
    {2, "ReadyToClaim", &QuestStatusResponse<QuestProgressDto>::ReadyToClaim},
    {3, "Active", &QuestStatusResponse<QuestProgressDto>::Active},
    {4, "ReadyToClaimMilestone", &QuestStatusResponse<QuestProgressDto>::ReadyToClaimMilestone},
});

}
