// Asks the server what the player owns, and to change it. Each answer replaces the inventory on this device,
// minus what games have used without the server knowing it yet (see commodity_deductions.h). This game uses
// metagame/progression/profile_inventory.cpp instead.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// Raised when the server has changed the inventory.
struct InventoryTransactionEvent {
    std::vector<Ref<LineItemAdjustmentDto>> Adjustments;
    Ref<InventoryExtraData> ExtraData;
};

namespace ServerInventory {
// `onComplete` gets null when the inventory has been received, otherwise the error.
void Refresh(Answer<Ref<Error>> onComplete);
// Adds a quantity of each commodity, or removes it if the quantity is negative. The changes are sent one
// after the other. When one of them fails, the rest aren't sent.
void Adjust(std::vector<std::pair<Text, int>> changes, Answer<Ref<Error>> onComplete);
}

}
