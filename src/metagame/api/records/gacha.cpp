/*
 * Ties the fields of the gacha records to fixed numbers and works out what a reroll costs. The
 * records carry a base price and an optional step, and ReRollCostAfter turns them into a price.
 */
#include "metagame/api/records/gacha.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/schedules.h"

namespace Kindrel {

// Written out in full because the comma between the template arguments would split a macro's
// argument. A member of an explicit specialization is defined without "template <>".
const RecordType GachaEventManifestResponse<Lexaro::CardCollectionsGachaEventDto, Lexaro::CardCollectionsGachaDrawDto>::record = RecordType::Of<GachaEventManifestResponse>("GachaEventManifestResponse", {
    RECORD_FIELDS(GachaEventManifestResponse, Events = 1)
});

}

namespace Lexaro {

RECORD(CardCollectionsGachaDrawDto);
RECORD(CardCollectionsGachaEventDto, Key = 1, DrawConfigs = 2, EnableDate = 3, DisableDate = 4, ScheduledDates = 5,
    GachaType = 101);
RECORD(MasterGachaDto, Id = 1, Name = 2, Description = 3, StartTime = 4, EndTime = 5, Cost = 6, MaxReRollTimes = 7,
    ReRollCost = 8, ReRollIncrement = 9, ExtraTiles = 10);

// Needs ReRollCost to be set, since it is read without a check. The result is a new record, so the
// stored base price doesn't change.
Ref<LineItemAdjustmentDto> MasterGachaDto::ReRollCostAfter(int reRolls) const {
    auto cost = Make<LineItemAdjustmentDto>();
    cost->CommodityKey = ReRollCost->CommodityKey;
    // With a base of 50 and an increment of 25, 0 rerolls give 50 and 3 give 125. Without an
    // increment the price stays at 50.
    cost->Quantity = ReRollCost->Quantity + reRolls * ReRollIncrement.value_or(0);
    return cost;
}

RECORD(MasterGachaDrawRequest, ExpectedCost = 1, ReRollNumber = 2);
RECORD(MasterGachaPickRequest, PickedCommodityKey = 1);
RECORD(MasterGachaDrawResponse, GachaId = 1, LootResultOptions = 2, Inventory = 3, CanReRoll = 4, CurrentReRollNumber = 5);
RECORD(MasterGachaPendingResponse, EventId = 1, DrawDate = 2, LootResultOptions = 3, ReRollNumber = 4, CanReRoll = 5);

}
