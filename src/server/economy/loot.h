// Turns a tree of loot tables (wire/api/records/loot_tables.h) into commodities.
#pragma once
#include "platform/foundation/random.h"
#include "wire/api/records/loot.h"
#include "wire/api/records/loot_tables.h"

namespace Kindrel {

// All that a roll reads and changes. Whoever grants the loot keeps the State for the next one.
struct LootGenerationContext {
    IRandom& RNG;
    LootGeneratorStateDto& State;  // what has left each pool; how often each pitied entry was missed
    OrderedMap<Text, int> Inventory{};  // the player's
    OrderedMap<Text, int> Parameters{};  // how often repeated generators repeat
    std::set<const LootItem*> Chosen{};  // by unique tables
};

// Has a say in all that comes from below it, when that is there. Made in code; it never travels.
struct FilteredLootGenerator : LootGenerator {
    Ref<LootItem> Generator;
    virtual std::vector<Ref<CommodityLoot>> Filter(std::vector<Ref<CommodityLoot>> loot) const = 0;
    const RecordType& recordType() const override { return LootGenerator::record; }
};

// The last of the generators that one roll yields is rolled first. Both throw InvalidOperation for a tree without end.
std::vector<Ref<CommodityLoot>> GenerateLoot(const Ref<LootItem>& root, LootGenerationContext& context);

struct PossibleLoot {
    Text CommodityKey;
    int Min = 0, Max = 0;
    double Chance = 1;  // of one roll of each table above it, for a player who has had nothing yet
    friend bool operator==(const PossibleLoot&, const PossibleLoot&) = default;
};
std::vector<PossibleLoot> GetPossibleLoot(const Ref<LootItem>& root);  // in the order in which it is written

}
