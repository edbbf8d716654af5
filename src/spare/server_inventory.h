// The server is asked about possessions, and to change them; what it says replaces what this device knows, less what games have
// taken meanwhile (commodity_deductions.h). The game's own way is metagame/progression/profile_inventory.cpp.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

struct InventoryTransactionEvent {  // what the server has booked
    std::vector<Ref<LineItemAdjustmentDto>> Adjustments;
    Ref<InventoryExtraData> ExtraData;
};

namespace ServerInventory {
void Refresh(Answer<Ref<Error>> onComplete);  // null: it has come
// All of them or, after the first refusal, none of the rest.
void Adjust(std::vector<std::pair<Text, int>> changes, Answer<Ref<Error>> onComplete);
}

}
