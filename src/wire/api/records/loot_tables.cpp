/*
 * Gives the fields of the generators and their entries the numbers that they have in messages.
 * Fields of generators count from 201, those of the other records from 1. The numbers that tell
 * the generators themselves apart are in LootItem's list in loot.cpp.
 */
#include "wire/api/records/loot_tables.h"

#include "wire/api/records/loot.h"

namespace Kindrel {

RECORD(FixedRepeatedLootGenerator, Entry = 201, Times = 202);
RECORD(LootGeneratorDto, Generator = 1);
RECORD(LootGeneratorStateDto, StringSets = 1, Integers = 2);
RECORD(MultiItemLootEntry, Item = 1, Chance = 2);
RECORD(MultiItemLootTable, Entries = 201);
RECORD(PooledLootEntry, Item = 1, Weight = 2, Key = 3);
// The numbers don't follow the order of the members: Entries is declared last but has 201, while
// in the table with a pity counter it has 202.
RECORD(PooledLootTable, Entries = 201, PoolKey = 202, RedistributeWeights = 203);
RECORD(RandomQuantityCommodityLoot, CommodityKey = 201, Min = 202, Max = 203);
RECORD(RandomRepeatedLootGenerator, Entry = 201, MinTimes = 202, MaxTimes = 203);
RECORD(RepeatedLootGenerator, Entry = 201, TimesKey = 202);
RECORD(SingleItemLootEntry, Item = 1, Weight = 2);
RECORD(SingleItemLootTable, Entries = 201);
RECORD(SingleItemLootEntryWithPityCounter, Item = 1, Weight = 2, PityKey = 3, PityWeightIncrease = 4);
RECORD(SingleItemLootTableWithPityCounter, PityGroupKey = 201, Entries = 202);
RECORD(UniqueLootEntry, Item = 1, Weight = 2);
RECORD(UniqueLootTable, Entries = 201);
RECORD(UnknownLootGenerator);
RECORD(UnownedCommodityLootEntry, Item = 1, Weight = 2);
RECORD(UnownedCommodityLootGenerator, Entries = 201, Fallback = 202);

}
