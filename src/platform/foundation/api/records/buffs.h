// Buffs: advantages that a player has for some time or for ever.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct LedgerEntryType;

struct BuffDto : Record {
    Text Id;
    Text CommodityKey;
    Text Category;
    Text Type;
    Text Name;
    Text Description;
    // Empty means that no duration is given, which is not the same as a duration of zero.
    std::optional<TimeSpan> Duration;
    Text IconName;
    OrderedMap<Text, Text> MetaData;
    Text PluralName;
    Text Group;
    int Level = 0;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BuffsManifest : Record {
    OrderedMap<Text, Ref<BuffDto>> Buffs;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserBuffDto : Record {
    Text Id;
    Text CommodityKey;
    Text Category;
    Text Type;
    // The member has the name of its type and hides it within the struct, so the type needs its
    // full path.
    Ref<::Kindrel::LedgerEntryType> LedgerEntryType;
    std::optional<DateTime> Expiry;
    Text PluralName;

    // Both a missing expiry and DateTime::Max() count as permanent. A date in the past gives
    // false, just as a future one does, so this doesn't tell whether the buff is still active.
    bool IsPermanent() const { return !Expiry || *Expiry == DateTime::Max(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
