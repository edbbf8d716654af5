#include "wire/api/records/loot_tables.h"

#include "wire/api/records/loot.h"

namespace Kindrel {

const RecordType FixedRepeatedLootGenerator::record = RecordType::Of<FixedRepeatedLootGenerator>("FixedRepeatedLootGenerator", &LootGenerator::record, {
    {201, "Entry", &FixedRepeatedLootGenerator::Entry},
    {202, "Times", &FixedRepeatedLootGenerator::Times},
});

const RecordType LootGeneratorDto::record = RecordType::Of<LootGeneratorDto>("LootGeneratorDto", nullptr, {
    {1, "Generator", &LootGeneratorDto::Generator},
});

const RecordType LootGeneratorStateDto::record = RecordType::Of<LootGeneratorStateDto>("LootGeneratorStateDto", nullptr, {
    {1, "StringSets", &LootGeneratorStateDto::StringSets},
    {2, "Integers", &LootGeneratorStateDto::Integers},
});

const RecordType MultiItemLootEntry::record = RecordType::Of<MultiItemLootEntry>("MultiItemLootEntry", nullptr, {
    {1, "Item", &MultiItemLootEntry::Item},
    {2, "Chance", &MultiItemLootEntry::Chance},
});

const RecordType MultiItemLootTable::record = RecordType::Of<MultiItemLootTable>("MultiItemLootTable", &LootGenerator::record, {
    {201, "Entries", &MultiItemLootTable::Entries},
});

const RecordType PooledLootEntry::record = RecordType::Of<PooledLootEntry>("PooledLootEntry", nullptr, {
    {1, "Item", &PooledLootEntry::Item},
    {2, "Weight", &PooledLootEntry::Weight},
    {3, "Key", &PooledLootEntry::Key},
});

const RecordType PooledLootTable::record = RecordType::Of<PooledLootTable>("PooledLootTable", &LootGenerator::record, {
    {201, "Entries", &PooledLootTable::Entries},
    {202, "PoolKey", &PooledLootTable::PoolKey},
    {203, "RedistributeWeights", &PooledLootTable::RedistributeWeights},
});

const RecordType RandomQuantityCommodityLoot::record = RecordType::Of<RandomQuantityCommodityLoot>("RandomQuantityCommodityLoot", &LootGenerator::record, {
    {201, "CommodityKey", &RandomQuantityCommodityLoot::CommodityKey},
    {202, "Min", &RandomQuantityCommodityLoot::Min},
    {203, "Max", &RandomQuantityCommodityLoot::Max},
});

const RecordType RandomRepeatedLootGenerator::record = RecordType::Of<RandomRepeatedLootGenerator>("RandomRepeatedLootGenerator", &LootGenerator::record, {
    {201, "Entry", &RandomRepeatedLootGenerator::Entry},
    {202, "MinTimes", &RandomRepeatedLootGenerator::MinTimes},
    {203, "MaxTimes", &RandomRepeatedLootGenerator::MaxTimes},
});

const RecordType RepeatedLootGenerator::record = RecordType::Of<RepeatedLootGenerator>("RepeatedLootGenerator", &LootGenerator::record, {
    {201, "Entry", &RepeatedLootGenerator::Entry},
    {202, "TimesKey", &RepeatedLootGenerator::TimesKey},
});

const RecordType SingleItemLootEntry::record = RecordType::Of<SingleItemLootEntry>("SingleItemLootEntry", nullptr, {
    {1, "Item", &SingleItemLootEntry::Item},
    {2, "Weight", &SingleItemLootEntry::Weight},
});

const RecordType SingleItemLootTable::record = RecordType::Of<SingleItemLootTable>("SingleItemLootTable", &LootGenerator::record, {
    {201, "Entries", &SingleItemLootTable::Entries},
});

const RecordType SingleItemLootEntryWithPityCounter::record = RecordType::Of<SingleItemLootEntryWithPityCounter>("SingleItemLootEntryWithPityCounter", nullptr, {
    {1, "Item", &SingleItemLootEntryWithPityCounter::Item},
    {2, "Weight", &SingleItemLootEntryWithPityCounter::Weight},
    {3, "PityKey", &SingleItemLootEntryWithPityCounter::PityKey},
    {4, "PityWeightIncrease", &SingleItemLootEntryWithPityCounter::PityWeightIncrease},
});

const RecordType SingleItemLootTableWithPityCounter::record = RecordType::Of<SingleItemLootTableWithPityCounter>("SingleItemLootTableWithPityCounter", &LootGenerator::record, {
    {201, "PityGroupKey", &SingleItemLootTableWithPityCounter::PityGroupKey},
    {202, "Entries", &SingleItemLootTableWithPityCounter::Entries},
});

const RecordType UniqueLootEntry::record = RecordType::Of<UniqueLootEntry>("UniqueLootEntry", nullptr, {
    {1, "Item", &UniqueLootEntry::Item},
    {2, "Weight", &UniqueLootEntry::Weight},
});

const RecordType UniqueLootTable::record = RecordType::Of<UniqueLootTable>("UniqueLootTable", &LootGenerator::record, {
    {201, "Entries", &UniqueLootTable::Entries},
});

const RecordType UnknownLootGenerator::record = RecordType::Of<UnknownLootGenerator>("UnknownLootGenerator", &LootGenerator::record, {});

const RecordType UnownedCommodityLootEntry::record = RecordType::Of<UnownedCommodityLootEntry>("UnownedCommodityLootEntry", nullptr, {
    {1, "Item", &UnownedCommodityLootEntry::Item},
    {2, "Weight", &UnownedCommodityLootEntry::Weight},
});

const RecordType UnownedCommodityLootGenerator::record = RecordType::Of<UnownedCommodityLootGenerator>("UnownedCommodityLootGenerator", &LootGenerator::record, {
    {201, "Entries", &UnownedCommodityLootGenerator::Entries},
    {202, "Fallback", &UnownedCommodityLootGenerator::Fallback},
});

}
