#include "metagame/api/records/metagame_objects.h"

#include "metagame/api/enums/metagame.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/metagame_metadata.h"
#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType AutoExchangeRequest::record = RecordType::Of<AutoExchangeRequest>("AutoExchangeRequest", nullptr, {
    {1, "UpgradeableCollectionIds", &AutoExchangeRequest::UpgradeableCollectionIds},
});

const RecordType CompleteMetagameObjectRequest::record = RecordType::Of<CompleteMetagameObjectRequest>("CompleteMetagameObjectRequest", nullptr, {
    {1, "Key", &CompleteMetagameObjectRequest::Key},
});

const RecordType UserMetagameObjectDto::record = RecordType::Of<UserMetagameObjectDto>("UserMetagameObjectDto", nullptr, {
    {1, "Key", &UserMetagameObjectDto::Key},
    {2, "Amount", &UserMetagameObjectDto::Amount},
    {3, "Status", &UserMetagameObjectDto::Status},
    {4, "TasksCompleted", &UserMetagameObjectDto::TasksCompleted},
    {5, "StatusHistory", &UserMetagameObjectDto::StatusHistory},
    {6, "UserId", &UserMetagameObjectDto::UserId},
    {7, "UserState", &UserMetagameObjectDto::UserState},
});

const RecordType CompleteMetagameObjectResponse::record = RecordType::Of<CompleteMetagameObjectResponse>("CompleteMetagameObjectResponse", &Response::record, {
    {101, "UserMetagameObjectDto", &CompleteMetagameObjectResponse::UserMetagameObjectDto},
    {102, "InventoryAdjustmentDto", &CompleteMetagameObjectResponse::InventoryAdjustmentDto},
});

const RecordType EquipMetagameObjectRequest::record = RecordType::Of<EquipMetagameObjectRequest>("EquipMetagameObjectRequest", nullptr, {
    {1, "ParentKey", &EquipMetagameObjectRequest::ParentKey},
    {2, "Key", &EquipMetagameObjectRequest::Key},
    {3, "Unequip", &EquipMetagameObjectRequest::Unequip},
});

const RecordType ManifestRequest::record = RecordType::Of<ManifestRequest>("ManifestRequest", nullptr, {
    {1, "RootIds", &ManifestRequest::RootIds},
});

const RecordType MetagameObjectTaskDto::record = RecordType::Of<MetagameObjectTaskDto>("MetagameObjectTaskDto", nullptr, {
    {1, "Id", &MetagameObjectTaskDto::Id},
    {2, "MetagameObjectId", &MetagameObjectTaskDto::MetagameObjectId},
    {3, "Name", &MetagameObjectTaskDto::Name},
    {4, "Description", &MetagameObjectTaskDto::Description},
    {5, "Rules", &MetagameObjectTaskDto::Rules},
    {6, "Points", &MetagameObjectTaskDto::Points},
});

const RecordType MetagameObjectDto::record = RecordType::Of<MetagameObjectDto>("MetagameObjectDto", &LexaroCommodityMetadata::record, {
    {101, "Id", &MetagameObjectDto::Id},
    {102, "Key", &MetagameObjectDto::Key},
    {103, "ParentId", &MetagameObjectDto::ParentId},
    {104, "Name", &MetagameObjectDto::Name},
    {105, "PluralName", &MetagameObjectDto::PluralName},
    {106, "Description", &MetagameObjectDto::Description},
    {107, "Active", &MetagameObjectDto::Active},
    {108, "DateStart", &MetagameObjectDto::DateStart},
    {109, "DateEnd", &MetagameObjectDto::DateEnd},
    {110, "MetagameObjectType", &MetagameObjectDto::MetagameObjectType},
    {111, "CommodityCategory", &MetagameObjectDto::CommodityCategory},
    {112, "EligibilityRules", &MetagameObjectDto::EligibilityRules},
    {113, "Costs", &MetagameObjectDto::Costs},
    {114, "CompletionTasks", &MetagameObjectDto::CompletionTasks},
    {115, "CompletionRewards", &MetagameObjectDto::CompletionRewards},
    {116, "Metadata", &MetagameObjectDto::Metadata},
    {117, "RootId", &MetagameObjectDto::RootId},
    {118, "Weight", &MetagameObjectDto::Weight},
    {119, "Title", &MetagameObjectDto::Title},
    {120, "DateModified", &MetagameObjectDto::DateModified},
    {121, "VisibilityRules", &MetagameObjectDto::VisibilityRules},
});

const RecordType ManifestResponse::record = RecordType::Of<ManifestResponse>("ManifestResponse", nullptr, {
    {1, "Objects", &ManifestResponse::Objects},
});

}
