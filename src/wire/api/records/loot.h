// Loot: commodities that players get, and generators that choose them at random.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Abstract, so a message has to name a concrete subtype: 100001, for example, makes the reader
// create a CommodityLoot. An empty message fails unless there is already a record to read into.
struct LootItem : Record {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct ChosenLoot : LootItem {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct CommodityLoot : ChosenLoot {
    Text CommodityKey;
    int Quantity = 0;
    // A key that occurs twice in a message is an error; the later value doesn't replace the
    // earlier one.
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LootGenerator : LootItem {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

// Holds loot of any type. Records have it in place of a ChosenLoot or a LootGenerator.
struct LootItemWrapper : Record {
    // Any LootItem fits here, so code that expects a ChosenLoot or a generator has to check the
    // type itself.
    Ref<LootItem> Item;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LootAnnotation : Record {
    Text Key;
    Text Operation;
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same field numbers as LootResultOf, but a wrapper message surrounds each item in Loot,
// so the two forms aren't interchangeable.
struct LootResult : Record {
    std::vector<Ref<LootItemWrapper>> Loot;
    std::vector<Ref<LootAnnotation>> Annotations;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownChosenLoot : ChosenLoot {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has a number of its own, 100000. The reader doesn't fall back to it for numbers that it can't
// find.
struct UnknownLootItem : LootItem {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no general definition, so another type of loot needs its own specialization here and its own
// record in loot.cpp.
template <class...>
struct LootResultOf;
template <>
struct LootResultOf<CommodityLoot> : Record {
    // The reader creates whichever loot the message names and checks its type afterwards, so a
    // generator in this list is an error.
    std::vector<Ref<CommodityLoot>> Loot;
    std::vector<Ref<LootAnnotation>> Annotations;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <>
struct LootResultOf<UnknownChosenLoot> : Record {
    std::vector<Ref<UnknownChosenLoot>> Loot;
    std::vector<Ref<LootAnnotation>> Annotations;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
