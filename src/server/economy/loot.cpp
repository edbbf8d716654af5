/*
 * Rolls trees of loot tables into commodities, and works out which commodities a tree can yield
 * and how likely each is. The Roll overloads go down only one level, so the items they return may
 * be generators again. GenerateLoot keeps those on a stack and rolls until none is left, while
 * GetPossibleLoot walks the same kind of tree without drawing anything. Both find the concrete
 * type of an item through VisitGenerator. Rolls affect each other through the context: its State,
 * Inventory and Chosen carry what one roll did to the next.
 */
#include "server/economy/loot.h"

#include "base/strings.h"
#include "platform/foundation/random_choices.h"

namespace Kindrel {

namespace {

// Counts the rolls or visits of one call, not the depth of the tree. A tree that leads back to
// itself therefore ends in an exception.
constexpr int MaxNestedRolls = 100'000;

using Items = std::vector<Ref<LootItem>>;
using Context = LootGenerationContext;

// The total can be 0, so GetPossibleLoot tests it before dividing.
template <class Entry>
int64_t TotalWeight(const std::vector<Ref<Entry>>& entries) {
    return std::transform_reduce(
        entries.begin(), entries.end(), int64_t(0), std::plus(), [](auto& entry) { return entry->Weight; });
}

// A null entry means that nothing was picked, and becomes an empty list.
template <class Entry>
Items ItemOf(const Ref<Entry>& entry) {
    return entry ? Items{entry->Item} : Items();
}

// Takes the list by value, so the table keeps all its entries. The entries themselves are shared,
// and keep their order.
template <class Entry, class F>
std::vector<Ref<Entry>> SelectEntries(std::vector<Ref<Entry>> entries, F matches) {
    std::erase_if(entries, [&](auto& entry) { return !matches(*entry); });
    return entries;
}

Items Repeat(const Ref<LootItem>& item, int times) {
    // Must come before the cast below, which would turn -1 into a huge size.
    if (times < 0) throw InvalidArgument("Loot can't be repeated less than never");
    return Items(size_t(times), item);
}

// ---- One roll of each kind ----

Items Roll(const SingleItemLootTable& table, Context& context) {
    return ItemOf(PickRandomWeighted(table.Entries, context.RNG));
}

// Each entry gets its own draw, so a roll can yield none of them or several. Chance is a
// percentage: with 25, a draw of 0.2 counts as 20 and adds the item, and a draw of 0.6 doesn't.
Items Roll(const MultiItemLootTable& table, Context& context) {
    Items items;
    for (auto& entry : table.Entries) {
        if (context.RNG.NextDouble() * 100 <= entry->Chance.ToDouble()) items.push_back(entry->Item);
    }
    return items;
}

// Items are compared by address, so two equal items that are separate objects count as different.
// Chosen belongs to the context, so all unique tables of one generation avoid each other's picks.
Items Roll(const UniqueLootTable& table, Context& context) {
    auto entry = PickRandomWeighted(
        SelectEntries(table.Entries, [&](auto& it) { return !context.Chosen.contains(it.Item.Get()); }),
        context.RNG);
    if (entry) context.Chosen.insert(entry->Item.Get());
    return ItemOf(entry);
}

Items Roll(const FixedRepeatedLootGenerator& repeat, Context&) {
    return Repeat(repeat.Entry, repeat.Times);
}
Items Roll(const RepeatedLootGenerator& repeat, Context& context) {
    return Repeat(repeat.Entry, context.Parameters.Get(repeat.TimesKey));
}
Items Roll(const RandomRepeatedLootGenerator& repeat, Context& context) {
    // The upper bound of Next is exclusive, hence the + 1: 1 to 3 times becomes Next(1, 4).
    return Repeat(repeat.Entry, context.RNG.Next(repeat.MinTimes, repeat.MaxTimes + 1));
}

Items Roll(const RandomQuantityCommodityLoot& range, Context& context) {
    auto loot = Make<CommodityLoot>();
    loot->CommodityKey = range.CommodityKey;
    loot->Quantity = context.RNG.Next(range.Min, range.Max + 1);
    return {loot};
}

Items Roll(const UnownedCommodityLootGenerator& table, Context& context) {
    auto entry =
        PickRandomWeighted(SelectEntries(table.Entries,
                               [&](auto& it) { return context.Inventory.Get(it.Item->CommodityKey) <= 0; }),
            context.RNG);
    if (!entry) return {table.Fallback};
    // Counts the pick as owned, so that a later roll with the same context doesn't yield it again.
    context.Inventory[entry->Item->CommodityKey] += entry->Item->Quantity;
    return {entry->Item};
}

// An entry with a pity key gets more likely each time that it is missed.
Items Roll(const SingleItemLootTableWithPityCounter& table, Context& context) {
    auto hasPity = [](auto& entry) { return !entry.PityKey.Empty() && entry.PityWeightIncrease > 0; };
    auto misses = [&](auto& entry) -> int& {
        // The reference points into the State, so changes to it last. Entries with the same
        // PityKey in the same group share one counter.
        return context.State.Integers[Concat("pitycounters_", table.PityGroupKey, '/', entry.PityKey)];
    };
    auto weighted = table.Entries;
    for (auto& entry : weighted) {
        // Copies the entry, because the weight is raised below and the table's own entries must
        // keep theirs. With a weight of 5, an increase of 2 and 3 misses, the copy weighs 5 + 3 *
        // 2 = 11.
        entry = Make<SingleItemLootEntryWithPityCounter>(*entry);
        if (hasPity(*entry)) entry->Weight += misses(*entry) * entry->PityWeightIncrease;
    }
    auto picked = PickRandomWeighted(weighted, context.RNG);
    // Counts a miss for all entries with pity, then clears the counter of the picked one. In the
    // other order, the picked entry would start again at 1.
    for (auto& entry : SelectEntries(weighted, hasPity)) ++misses(*entry);
    if (picked && hasPity(*picked)) misses(*picked) = 0;
    return ItemOf(picked);
}

// An entry with a key leaves the pool when it is picked. When all of them have left, they all return.
Items Roll(const PooledLootTable& table, Context& context) {
    auto hasKey = [](auto& entry) { return !Trim(entry.Key).empty(); };
    auto& removedKeys = context.State.StringSets["PooledLootTable-" + table.PoolKey];
    auto candidates = table.Entries;
    // While no key is removed, the whole table takes part with its plain weights.
    if (!removedKeys.Empty()) {
        const auto keyed = SelectEntries(table.Entries, hasKey);
        const auto fixed = SelectEntries(table.Entries, std::not_fn(hasKey));
        auto remaining = SelectEntries(keyed, [&](auto& entry) { return !removedKeys.Contains(entry.Key); });
        const bool isRefilled = remaining.empty();
        // The pool refills on the roll after the last key has left, not on the one that takes it.
        if (isRefilled) {
            remaining = keyed;
            removedKeys.Clear();
        }
        // Suppose A and B have keys and weigh 30 each, C has none and weighs 40, and A has left.
        // The draw from 0 to 99 picks C from 60 on, so B gets 60% of the rolls. Without
        // redistribution, B would get 30 of 70.
        if (table.RedistributeWeights && !isRefilled) {
            // The entries that are left share the odds of all entries with a key.
            candidates = context.RNG.Next(0, int(TotalWeight(table.Entries))) >= TotalWeight(keyed)
                ? fixed
                : remaining;
        } else {
            candidates = fixed;
            candidates.insert(candidates.end(), remaining.begin(), remaining.end());
        }
    }
    auto picked = PickRandomWeighted(candidates, context.RNG);
    if (picked && hasKey(*picked)) removedKeys.Add(picked->Key);
    return ItemOf(picked);
}

// Calls `visit` with the item as the type that it has, if that is one of Kinds.
template <class... Kinds, class F>
void VisitAs(const LootItem& item, F visit) {
    (
        [&] {
            if (auto* kind = dynamic_cast<const Kinds*>(&item)) visit(*kind);
        }(),
        ...);
}

// Both functions below depend on this list. A generator that isn't in it is dropped without an
// error, so a new kind must be added here and needs a Roll overload.
template <class F>
void VisitGenerator(const LootItem& item, F visit) {
    VisitAs<SingleItemLootTable, MultiItemLootTable, UniqueLootTable, FixedRepeatedLootGenerator,
        RepeatedLootGenerator, RandomRepeatedLootGenerator, RandomQuantityCommodityLoot,
        UnownedCommodityLootGenerator, SingleItemLootTableWithPityCounter, PooledLootTable>(item, visit);
}

template <class Kind>
concept Repeating = requires(Kind kind) { kind.Entry; };

}

std::vector<Ref<CommodityLoot>> GenerateLoot(const Ref<LootItem>& root, Context& context) {
    std::vector<Ref<CommodityLoot>> loot;
    Items generators;
    auto addItem = [&](const Ref<LootItem>& item) {
        if (auto chosen = item.As<CommodityLoot>()) {
            loot.push_back(chosen);
        } else if (item.Is<LootGenerator>()) {
            generators.push_back(item);
        }
    };
    addItem(root);
    for (int64_t rolls = 1; !generators.empty(); ++rolls) {
        if (rolls > MaxNestedRolls) {
            throw InvalidOperation("Loot generation has exceeded the maximum number of nested rolls");
        }
        // Taken off the stack before the roll, because addItem pushes to the same vector and would
        // invalidate a reference to its last element.
        const auto generator = std::move(generators.back());
        generators.pop_back();
        if (auto filtered = generator.As<FilteredLootGenerator>()) {
            // The filter needs the finished loot of its whole subtree, so that is generated by a
            // nested call with its own roll count but the same context.
            std::ranges::for_each(filtered->Filter(GenerateLoot(filtered->Generator, context)), addItem);
            continue;
        }
        VisitGenerator(*generator, [&]<class Kind>(const Kind& kind) {
            const auto oldCount = std::ssize(generators);
            std::ranges::for_each(Roll(kind, context), addItem);
            // The copies of a repeated entry count as one roll.
            if constexpr (Repeating<Kind>) {
                // If an entry is repeated 5 times, the stack grows by 5 and the count drops by 4,
                // so rolling all five adds only one. The lower bound of 0 covers entries that add
                // no generators.
                rolls -= std::max<int64_t>(0, std::ssize(generators) - oldCount - 1);
            }
        });
    }
    return loot;
}

std::vector<PossibleLoot> GetPossibleLoot(const Ref<LootItem>& root) {
    std::vector<PossibleLoot> possible;
    std::vector<std::pair<Ref<LootItem>, double>> unvisited{{root, 1}};
    for (int visits = 1; !unvisited.empty(); ++visits) {
        if (visits > MaxNestedRolls) {
            throw InvalidOperation(
                "Calculating possible loot has exceeded the maximum number of nested rolls");
        }
        const auto [item, chance] = unvisited.back();
        unvisited.pop_back();
        if (!item) continue;
        if (auto chosen = item.As<CommodityLoot>()) {
            possible.push_back({chosen->CommodityKey, chosen->Quantity, chosen->Quantity, chance});
        }
        // The filter isn't applied here: all that its generator can yield is listed.
        if (auto filtered = item.As<FilteredLootGenerator>()) {
            unvisited.push_back({filtered->Generator, chance});
        }
        VisitGenerator(*item, [&]<class Kind>(const Kind& kind) {
            // A player who owns nothing never gets the fallback, so its chance is 0, but it is
            // still listed. It is pushed before the entries and so comes after them.
            if constexpr (requires { kind.Fallback; }) unvisited.push_back({kind.Fallback, 0});
            if constexpr (Repeating<Kind>) {
                unvisited.push_back({kind.Entry, chance});
            } else if constexpr (std::same_as<Kind, RandomQuantityCommodityLoot>) {
                possible.push_back({kind.CommodityKey, kind.Min, kind.Max, chance});
            } else if constexpr (std::same_as<Kind, MultiItemLootTable>) {
                // Reversed because the stack returns the last one first, which restores the order
                // of the table.
                for (auto& entry : kind.Entries | std::views::reverse) {
                    unvisited.push_back({entry->Item, chance * entry->Chance.ToDouble() / 100});
                }
            } else {
                const double total = double(TotalWeight(kind.Entries));
                for (auto& entry : kind.Entries | std::views::reverse) {
                    // An entry with weight 1 of 4, below a table with chance 0.5, gets 0.5 * 0.25
                    // = 0.125. If all weights are 0, the entries share the chance evenly.
                    const double share = total > 0 ? entry->Weight / total : 1. / double(kind.Entries.size());
                    unvisited.push_back({entry->Item, chance * share});
                }
            }
        });
    }
    return possible;
}

}
