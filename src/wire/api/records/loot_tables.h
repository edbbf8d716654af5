// Generators of loot, which choose commodities at random, for example by their weights.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "wire/api/records/loot.h"

namespace Kindrel {

struct CommodityLoot;
struct LootGenerator;
struct LootItem;

// Entry may itself be a generator, so loot can nest. Each LootItem takes two of the levels that
// the reader limits with Wire::MaxDepth, one for LootItem and one for the subtype: this generator
// around a CommodityLoot takes four.
struct FixedRepeatedLootGenerator : LootGenerator {
    Ref<LootItem> Entry;
    int Times = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LootGeneratorDto : Record {
    // The wrapper takes any LootItem, so the reader doesn't make sure that this is a generator.
    Ref<LootItemWrapper> Generator;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LootGeneratorStateDto : Record {
    // One entry holds a key and all of its strings: for a set of two strings, field 1 comes once
    // and field 2 twice. A second entry with the same key is an error, but a string that is
    // repeated within a set isn't.
    OrderedMap<Text, OrderedSet<Text>> StringSets;
    OrderedMap<Text, int> Integers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MultiItemLootEntry : Record {
    Ref<LootItem> Item;
    // A Decimal holds a fraction such as 0.1 exactly, which a double can't.
    Decimal Chance;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MultiItemLootTable : LootGenerator {
    std::vector<Ref<MultiItemLootEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PooledLootEntry : Record {
    Ref<LootItem> Item;
    int Weight = 0;
    Text Key;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PooledLootTable : LootGenerator {
    Text PoolKey;
    bool RedistributeWeights = false;
    std::vector<Ref<PooledLootEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RandomQuantityCommodityLoot : LootGenerator {
    Text CommodityKey;
    // Min and Max are read independently and start at 0, so a message with only Max = 5 gives 0
    // and 5.
    int Min = 0;
    int Max = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RandomRepeatedLootGenerator : LootGenerator {
    Ref<LootItem> Entry;
    int MinTimes = 0;
    int MaxTimes = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RepeatedLootGenerator : LootGenerator {
    Ref<LootItem> Entry;
    // Names the count instead of giving it, so this record alone doesn't tell how often Entry is
    // repeated.
    Text TimesKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SingleItemLootEntry : Record {
    Ref<LootItem> Item;
    int Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// UniqueLootTable has the same layout. In a message, only the numbers 101000 and 101002 tell the
// two apart, so mixing them up would create the wrong type without an error.
struct SingleItemLootTable : LootGenerator {
    std::vector<Ref<SingleItemLootEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Fields 1 and 2 match those of SingleItemLootEntry, but this type doesn't derive from it, so code
// for those entries can't take these.
struct SingleItemLootEntryWithPityCounter : Record {
    Ref<LootItem> Item;
    int Weight = 0;
    Text PityKey;
    int PityWeightIncrease = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SingleItemLootTableWithPityCounter : LootGenerator {
    Text PityGroupKey;
    std::vector<Ref<SingleItemLootEntryWithPityCounter>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UniqueLootEntry : Record {
    Ref<LootItem> Item;
    int Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UniqueLootTable : LootGenerator {
    std::vector<Ref<UniqueLootEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no fields of its own. The reader skips what it finds in this type's part, so the record
// keeps nothing of it.
struct UnknownLootGenerator : LootGenerator {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnownedCommodityLootEntry : Record {
    // Narrower than the LootItem of the other entries: the reader rejects a generator here.
    Ref<CommodityLoot> Item;
    int Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnownedCommodityLootGenerator : LootGenerator {
    std::vector<Ref<UnownedCommodityLootEntry>> Entries;
    // May be any loot, even another generator, and is null if the message has no field 202.
    Ref<LootItem> Fallback;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
