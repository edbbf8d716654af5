// Records that the client saves on this device.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/scrambled_int.h"

namespace Kindrel {

// A declaration is enough for the Ref below. The .cpp includes the full type.
struct UserBuffDto;

struct AppDataId : Record {
    Text Id;

    // Defined in the .cpp, which lists the fields by number. A new field must be added there too,
    // or it won't be saved.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Saved beside the value of a SuperFreshValue.
struct ValueEnvelope : Record {
    Text Version;
    // Empty if no time is known, which a plain DateTime couldn't express.
    std::optional<DateTime> Received;
    Text AutoConfigGitHash;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DlcRegistryEntry : Record {
    Text Item;
    Text Path;
    DateTime LastAccessed;
    uint64_t Size = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DlcRegistryEntryDictionary : Record {
    // The key stands apart from the entry's own Item and Path, so whoever adds an entry must keep
    // them consistent.
    OrderedMap<Text, Ref<DlcRegistryEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InventoryItem : Record {
    // Not a plain integer, so its entry in the field list needs an accessor of its own.
    ScrambledInt Quantity;
    Text CommodityKey;
    std::optional<DateTime> ModifiedDate;
    std::optional<DateTime> RechargeStartTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Inventory : Record {
    OrderedMap<Text, Ref<InventoryItem>> InventoryItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// BuffsService caches the whole set under one key. It stores a new set for each change instead of
// editing the saved one.
struct PersistentBuffsSet : Record {
    std::vector<Ref<UserBuffDto>> PersistedBuffs;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Harbix {

struct LocalNotification : Record {
    Text Message;
    Text Deeplink;
    // Required, unlike End: a notification can lack an end but not a time.
    DateTime When;
    std::optional<DateTime> End;  // after which the message is no longer true

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LocalNotificationSchedule : Record {
    // One notification for each key, so a schedule can't hold two under the same one.
    OrderedMap<Text, Ref<LocalNotification>> Schedule;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
