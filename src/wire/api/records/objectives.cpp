#include "wire/api/records/objectives.h"

namespace Kindrel {

const RecordType Objective::record = RecordType::Of<Objective>("Objective", nullptr, {
    {1, "RequiredValue", &Objective::RequiredValue},
    {2, "Id", &Objective::Id},
}, {
    {100000, &UnknownObjective::record},
    {100001, &CommodityObjective::record},
    {100002, &ActiveCommodityObjective::record},
    {100003, &QuestGroupCompletedObjective::record},
    {100004, &ActiveAnyMatchingObjective::record},
});

const RecordType ActiveAnyMatchingObjective::record = RecordType::Of<ActiveAnyMatchingObjective>("ActiveAnyMatchingObjective", &Objective::record, {
    {101, "Objectives", &ActiveAnyMatchingObjective::Objectives},
});

const RecordType ActiveCommodityObjective::record = RecordType::Of<ActiveCommodityObjective>("ActiveCommodityObjective", &Objective::record, {
    {101, "CommodityKey", &ActiveCommodityObjective::CommodityKey},
});

const RecordType CommodityObjective::record = RecordType::Of<CommodityObjective>("CommodityObjective", &Objective::record, {
    {101, "CommodityKey", &CommodityObjective::CommodityKey},
});

const RecordType QuestGroupCompletedObjective::record = RecordType::Of<QuestGroupCompletedObjective>("QuestGroupCompletedObjective", &Objective::record, {
    {101, "Group", &QuestGroupCompletedObjective::Group},
});

const RecordType UnknownObjective::record = RecordType::Of<UnknownObjective>("UnknownObjective", &Objective::record, {});

}
