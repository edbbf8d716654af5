/*
 * Ties the basic loot types to their numbers in messages. A LootItem is read as an outer message
 * in which a field number names the concrete type, and that field holds the type's own fields. The
 * generators are listed here too, although their fields are described in loot_tables.cpp.
 */
#include "wire/api/records/loot.h"

#include "wire/api/records/loot_tables.h"

namespace Kindrel {

// ChosenLoot and LootGenerator have no number, because only concrete types can be created. A new
// loot with a number that isn't in this list fails to load.
const RecordType LootItem::record = RecordType::Of<LootItem>("LootItem", {}, {
    {100000, &UnknownLootItem::record},
    {100001, &CommodityLoot::record},
    {100002, &UnknownChosenLoot::record},
    {101000, &SingleItemLootTable::record},
    {101001, &MultiItemLootTable::record},
    {101002, &UniqueLootTable::record},
    {101003, &RepeatedLootGenerator::record},
    {101004, &RandomQuantityCommodityLoot::record},
    {101005, &UnownedCommodityLootGenerator::record},
    {101006, &SingleItemLootTableWithPityCounter::record},
    {101007, &PooledLootTable::record},
    {101008, &RandomRepeatedLootGenerator::record},
    {101009, &FixedRepeatedLootGenerator::record},
    {101010, &UnknownLootGenerator::record},
});

RECORD(ChosenLoot);
RECORD(CommodityLoot, CommodityKey = 201, Quantity = 202, Metadata = 203);
RECORD(LootGenerator);
RECORD(LootAnnotation, Key = 1, Operation = 2, Value = 3);
RECORD(LootResult, Loot = 1, Annotations = 2);
RECORD(LootItemWrapper, Item = 1);
RECORD(UnknownChosenLoot);
RECORD(UnknownLootItem);

// Within this definition, LootResultOf means this specialization, not the template.
const RecordType LootResultOf<CommodityLoot>::record = RecordType::Of<LootResultOf>("LootResultOf", {
    RECORD_FIELDS(LootResultOf, Loot = 1, Annotations = 2)
});

const RecordType LootResultOf<UnknownChosenLoot>::record = RecordType::Of<LootResultOf>("LootResultOf", {
    RECORD_FIELDS(LootResultOf, Loot = 1, Annotations = 2)
});

}
