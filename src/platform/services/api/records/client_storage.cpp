#include "platform/services/api/records/client_storage.h"

#include "platform/foundation/api/records/buffs.h"

namespace Kindrel {

const RecordType AppDataId::record = RecordType::Of<AppDataId>("AppDataId", nullptr, {
    {1, "Id", &AppDataId::Id},
});

const RecordType ValueEnvelope::record = RecordType::Of<ValueEnvelope>("ValueEnvelope", nullptr, {
    {1, "Version", &ValueEnvelope::Version},
    {2, "Received", &ValueEnvelope::Received},
    {3, "AutoConfigGitHash", &ValueEnvelope::AutoConfigGitHash},
});

const RecordType DlcRegistryEntry::record = RecordType::Of<DlcRegistryEntry>("DlcRegistryEntry", nullptr, {
    {1, "Item", &DlcRegistryEntry::Item},
    {2, "Path", &DlcRegistryEntry::Path},
    {3, "LastAccessed", &DlcRegistryEntry::LastAccessed},
    {4, "Size", &DlcRegistryEntry::Size},
});

const RecordType DlcRegistryEntryDictionary::record = RecordType::Of<DlcRegistryEntryDictionary>("DlcRegistryEntryDictionary", nullptr, {
    {1, "Entries", &DlcRegistryEntryDictionary::Entries},
});

const RecordType InventoryItem::record = RecordType::Of<InventoryItem>("InventoryItem", nullptr, {
    {1, "Quantity", Scrambled<&InventoryItem::Quantity>()},
    {6, "CommodityKey", &InventoryItem::CommodityKey},
    {7, "ModifiedDate", &InventoryItem::ModifiedDate},
    {8, "RechargeStartTime", &InventoryItem::RechargeStartTime},
});

const RecordType Inventory::record = RecordType::Of<Inventory>("Inventory", nullptr, {
    {1, "InventoryItems", &Inventory::InventoryItems},
});

const RecordType PersistentBuffsSet::record = RecordType::Of<PersistentBuffsSet>("PersistentBuffsSet", nullptr, {
    {1, "PersistedBuffs", &PersistentBuffsSet::PersistedBuffs},
});

}

namespace Harbix {

const RecordType LocalNotification::record = RecordType::Of<LocalNotification>("LocalNotification", nullptr, {
    {1, "Message", &LocalNotification::Message},
    {2, "Deeplink", &LocalNotification::Deeplink},
    {3, "When", &LocalNotification::When},
});

const RecordType LocalNotificationSchedule::record = RecordType::Of<LocalNotificationSchedule>("LocalNotificationSchedule", nullptr, {
    {1, "Schedule", &LocalNotificationSchedule::Schedule},
});

}
