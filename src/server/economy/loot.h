// Turns a tree of loot tables (wire/api/records/loot_tables.h) into commodities.
#pragma once
#include "platform/foundation/random.h"
#include "wire/api/records/loot.h"
#include "wire/api/records/loot_tables.h"

namespace Kindrel {

// Everything that a roll reads and changes. The caller keeps the State for the player's next roll.
struct LootGenerationContext {
    IRandom& RNG;
    // Which entries have left each pool, and how often each entry with a pity key was missed.
    LootGeneratorStateDto& State;
    OrderedMap<Text, int> Inventory{};  // what the player owns
    OrderedMap<Text, int> Parameters{};  // how often each RepeatedLootGenerator repeats its entry
    std::set<const LootItem*> Chosen{};  // what unique tables have picked so far
};

// Filters the loot that comes from the generator below it. Such generators are made in
// code, and are never sent.
struct FilteredLootGenerator : LootGenerator {
    Ref<LootItem> Generator;
    virtual std::vector<Ref<CommodityLoot>> Filter(std::vector<Ref<CommodityLoot>> loot) const = 0;
    const RecordType& recordType() const override { return LootGenerator::record; }
};

// Rolls the whole tree. If a roll yields several generators, the last of them is rolled first. Both functions
// throw InvalidOperation if the tree has no end.
std::vector<Ref<CommodityLoot>> GenerateLoot(const Ref<LootItem>& root, LootGenerationContext& context);

struct PossibleLoot {
    Text CommodityKey;
    int Min = 0, Max = 0;
    // The chance if each table above it is rolled once, for a player who has got nothing yet.
    double Chance = 1;
    friend bool operator==(const PossibleLoot&, const PossibleLoot&) = default;
};
std::vector<PossibleLoot> GetPossibleLoot(const Ref<LootItem>& root);  // in the order of the tree

}
