/*
 * Ties the kinds of objective to their numbers in messages. Fields 1 and 2 belong to the base and
 * are repeated in the subtype's part, so the subtypes count their own fields from 101.
 */
#include "wire/api/records/objectives.h"

namespace Kindrel {

const RecordType Objective::record = RecordType::Of<Objective>("Objective",
    {RECORD_FIELDS(Objective, RequiredValue = 1, Id = 2)}, {
    {100000, &UnknownObjective::record},
    {100001, &CommodityObjective::record},
    {100002, &ActiveCommodityObjective::record},
    {100003, &QuestGroupCompletedObjective::record},
    {100004, &ActiveAnyMatchingObjective::record},
});

RECORD(ActiveAnyMatchingObjective, Objectives = 101);
RECORD(ActiveCommodityObjective, CommodityKey = 101);
RECORD(CommodityObjective, CommodityKey = 101);
RECORD(QuestGroupCompletedObjective, Group = 101);
RECORD(UnknownObjective);

}
