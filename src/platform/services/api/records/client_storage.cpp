/*
 * Gives the fields of the saved records the numbers that identify them in the data, so a number
 * has to stay with its field.
 */
#include "platform/services/api/records/client_storage.h"

#include "platform/foundation/api/records/buffs.h"

namespace Kindrel {

RECORD(AppDataId, Id = 1);
RECORD(ValueEnvelope, Version = 1, Received = 2, AutoConfigGitHash = 3);
RECORD(DlcRegistryEntry, Item = 1, Path = 2, LastAccessed = 3, Size = 4);
RECORD(DlcRegistryEntryDictionary, Entries = 1);

// Written out in full because Quantity is read and written through Scrambled, not as a plain
// member. The numbers 2 to 5 are not in use.
const RecordType InventoryItem::record = RecordType::Of<InventoryItem>("InventoryItem", {
    {1, "Quantity", Scrambled<&InventoryItem::Quantity>()},
    {6, "CommodityKey", &InventoryItem::CommodityKey},
    {7, "ModifiedDate", &InventoryItem::ModifiedDate},
    {8, "RechargeStartTime", &InventoryItem::RechargeStartTime},
});

RECORD(Inventory, InventoryItems = 1);
RECORD(PersistentBuffsSet, PersistedBuffs = 1);

}

namespace Harbix {

RECORD(LocalNotification, Message = 1, Deeplink = 2, When = 3, End = 4);
RECORD(LocalNotificationSchedule, Schedule = 1);

}
