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

const RecordType LocalGameCommodityDeductions::record = RecordType::Of<LocalGameCommodityDeductions>("LocalGameCommodityDeductions", nullptr, {
    {1, "CommodityDeductions", &LocalGameCommodityDeductions::CommodityDeductions},
});

const RecordType PersistentBuffsSet::record = RecordType::Of<PersistentBuffsSet>("PersistentBuffsSet", nullptr, {
    {1, "PersistedBuffs", &PersistentBuffsSet::PersistedBuffs},
});

const RecordType PersistentFeatureOverrideCollection::record = RecordType::Of<PersistentFeatureOverrideCollection>("PersistentFeatureOverrideCollection", nullptr, {
    {1, "PersistentFeaturesOverrides", &PersistentFeatureOverrideCollection::PersistentFeaturesOverrides},
});

const RecordType ResponseVersion::record = RecordType::Of<ResponseVersion>("ResponseVersion", nullptr, {
    {1, "Value", &ResponseVersion::Value},
});

const RecordType BlobStorePutRequest::record = RecordType::Of<BlobStorePutRequest>("BlobStorePutRequest", nullptr, {
    {1, "CurrentUtcDateTime", &BlobStorePutRequest::CurrentUtcDateTime},
    {2, "Signature", &BlobStorePutRequest::Signature},
    {101, "Value", &BlobStorePutRequest::Value},
    {102, "Version", &BlobStorePutRequest::Version},
});

const RecordType BlobStoreRequest::record = RecordType::Of<BlobStoreRequest>("BlobStoreRequest", nullptr, {
    {1, "CurrentUtcDateTime", &BlobStoreRequest::CurrentUtcDateTime},
    {2, "Signature", &BlobStoreRequest::Signature},
});

const RecordType BlobStoreResponse::record = RecordType::Of<BlobStoreResponse>("BlobStoreResponse", nullptr, {
    {1, "Key", &BlobStoreResponse::Key},
    {2, "Value", &BlobStoreResponse::Value},
    {3, "Version", &BlobStoreResponse::Version},
});

}

namespace Harbix {

const RecordType DiskLRUCacheEntry::record = RecordType::Of<DiskLRUCacheEntry>("DiskLRUCacheEntry", nullptr, {
    {2, "LastAccessed", &DiskLRUCacheEntry::LastAccessed},
    {3, "Size", &DiskLRUCacheEntry::Size},
});

const RecordType DiskLRUCacheCollection::record = RecordType::Of<DiskLRUCacheCollection>("DiskLRUCacheCollection", nullptr, {
    {1, "Entries", &DiskLRUCacheCollection::Entries},
});

const RecordType LocalNotification::record = RecordType::Of<LocalNotification>("LocalNotification", nullptr, {
    {1, "Message", &LocalNotification::Message},
    {2, "Deeplink", &LocalNotification::Deeplink},
    {3, "When", &LocalNotification::When},
});

const RecordType LocalNotificationSchedule::record = RecordType::Of<LocalNotificationSchedule>("LocalNotificationSchedule", nullptr, {
    {1, "Schedule", &LocalNotificationSchedule::Schedule},
});

const RecordType ProfilePictureUrlModel::record = RecordType::Of<ProfilePictureUrlModel>("ProfilePictureUrlModel", nullptr, {
    {1, "Url", &ProfilePictureUrlModel::Url},
    {2, "CacheKey", &ProfilePictureUrlModel::CacheKey},
    {3, "ExpiryDate", &ProfilePictureUrlModel::ExpiryDate},
});

}
