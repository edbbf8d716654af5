#include "wire/api/records/loot.h"

#include "wire/api/records/loot_tables.h"

namespace Kindrel {

const RecordType LootItem::record = RecordType::Of<LootItem>("LootItem", nullptr, {}, {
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

const RecordType ChosenLoot::record = RecordType::Of<ChosenLoot>("ChosenLoot", &LootItem::record, {});

const RecordType CommodityLoot::record = RecordType::Of<CommodityLoot>("CommodityLoot", &ChosenLoot::record, {
    {201, "CommodityKey", &CommodityLoot::CommodityKey},
    {202, "Quantity", &CommodityLoot::Quantity},
    {203, "Metadata", &CommodityLoot::Metadata},
});

const RecordType LootGenerator::record = RecordType::Of<LootGenerator>("LootGenerator", &LootItem::record, {});

const RecordType LootAnnotation::record = RecordType::Of<LootAnnotation>("LootAnnotation", nullptr, {
    {1, "Key", &LootAnnotation::Key},
    {2, "Operation", &LootAnnotation::Operation},
    {3, "Value", &LootAnnotation::Value},
});

const RecordType LootResult::record = RecordType::Of<LootResult>("LootResult", nullptr, {
    {1, "Loot", &LootResult::Loot},
    {2, "Annotations", &LootResult::Annotations},
});

const RecordType LootItemWrapper::record = RecordType::Of<LootItemWrapper>("LootItemWrapper", nullptr, {
    {1, "Item", &LootItemWrapper::Item},
});

const RecordType UnknownChosenLoot::record = RecordType::Of<UnknownChosenLoot>("UnknownChosenLoot", &ChosenLoot::record, {});

const RecordType UnknownLootItem::record = RecordType::Of<UnknownLootItem>("UnknownLootItem", &LootItem::record, {});

const RecordType LootResultOf<CommodityLoot>::record = RecordType::Of<LootResultOf<CommodityLoot>>("LootResultOf", nullptr, {
    {1, "Loot", &LootResultOf<CommodityLoot>::Loot},
    {2, "Annotations", &LootResultOf<CommodityLoot>::Annotations},
});

const RecordType LootResultOf<UnknownChosenLoot>::record = RecordType::Of<LootResultOf<UnknownChosenLoot>>("LootResultOf", nullptr, {
    {1, "Loot", &LootResultOf<UnknownChosenLoot>::Loot},
    {2, "Annotations", &LootResultOf<UnknownChosenLoot>::Annotations},
});

}
