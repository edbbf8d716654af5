/*
 * Numbers the fields of metagame objects, of the player's copies of them and of the requests that
 * act on them. Records that extend another one start at 101, while those built straight on Record
 * start at 1. The includes bring in the types that the header only declares.
 */
#include "metagame/api/records/metagame_objects.h"

#include "metagame/api/enums/metagame.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/metagame_metadata.h"
#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(AutoExchangeRequest, UpgradeableCollectionIds = 1);
RECORD(CompleteMetagameObjectRequest, Key = 1);
RECORD(UserMetagameObjectDto, Key = 1, Amount = 2, Status = 3, TasksCompleted = 4, StatusHistory = 5, UserId = 6, UserState = 7);
// Begins at 101 because the record extends Response, whose own fields need numbers as well.
RECORD(CompleteMetagameObjectResponse, UserMetagameObjectDto = 101, InventoryAdjustmentDto = 102);
RECORD(EquipMetagameObjectRequest, ParentKey = 1, Key = 2, Unequip = 3);
RECORD(ManifestRequest, RootIds = 1);
RECORD(MetagameObjectTaskDto, Id = 1, MetagameObjectId = 2, Name = 3, Description = 4, Rules = 5, Points = 6);
// The numbers follow the order of the fields in the struct, from 101 to 121. When a field is
// added, give it an unused number, or it will clash with one of these.
RECORD(MetagameObjectDto, Id = 101, Key = 102, ParentId = 103, Name = 104, PluralName = 105, Description = 106, Active = 107,
    DateStart = 108, DateEnd = 109, MetagameObjectType = 110, CommodityCategory = 111, EligibilityRules = 112, Costs = 113,
    CompletionTasks = 114, CompletionRewards = 115, Metadata = 116, RootId = 117, Weight = 118, Title = 119, DateModified = 120,
    VisibilityRules = 121);
RECORD(ManifestResponse, Objects = 1);

}
