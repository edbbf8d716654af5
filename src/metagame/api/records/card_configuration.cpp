/*
 * Defines the field lists of the records that configure card packs and scrap, and supplies a
 * default for each of the two. The defaults are JSON text that is parsed on each call, so every
 * caller gets a new object.
 */
#include "metagame/api/records/card_configuration.h"

#include "base/json.h"
#include "metagame/api/enums/card_configuration.h"
#include "metagame/api/enums/metagame.h"

namespace Lexaro {

RECORD(NumberOfCardsOptionConfig, Quantity = 1, Weight = 2);
RECORD(AdRewardsOptionConfig, Rarity = 1, OptionWeight = 2, QuantityOptions = 3);
RECORD(RarityWeight, Rarity = 1, Weight = 2);
RECORD(CardItemPackTypeConfig, Type = 1, NumberOfCards = 2, GrantedRarity = 3, RarityWeights = 4, AdRewardsOptionConfigs = 5);
RECORD(CardItemPackConfig, Types = 1);

Ref<CardItemPackConfig> CardItemPackConfig::DefaultConfig() {
    // Holds only what differs between the tiers. BRONZE names no GrantedRarity, so that field
    // keeps its initial value.
    auto config = FromJson<CardItemPackConfig>(R"({"Types": [
        {"Type": "BRONZE", "NumberOfCards": 4}, {"Type": "SILVER", "NumberOfCards": 5, "GrantedRarity": "RARE"},
        {"Type": "GOLD", "NumberOfCards": 6, "GrantedRarity": "EPIC"}, {"Type": "DIAMOND", "NumberOfCards": 6, "GrantedRarity": "LEGENDARY"}]})");
    // Parsed as a tier of its own, merely to carry the values that all four tiers have in common.
    // The rarity weights add up to 170, so they can't be read as percentages.
    const auto shared = FromJson<CardItemPackTypeConfig>(R"({
        "RarityWeights": [{"Rarity": "UNDEFINED", "Weight": 70}, {"Rarity": "COMMON", "Weight": 70}, {"Rarity": "RARE", "Weight": 24},
                          {"Rarity": "EPIC", "Weight": 5}, {"Rarity": "LEGENDARY", "Weight": 1}],
        "AdRewardsOptionConfigs": [
            {"Rarity": "COMMON", "OptionWeight": 80, "QuantityOptions": [{"Quantity": 1, "Weight": 75}, {"Quantity": 2, "Weight": 25}]},
            {"Rarity": "RARE", "OptionWeight": 20, "QuantityOptions": [{"Quantity": 1, "Weight": 100}]}]})");
    for (auto& tier : config->Types) {
        tier->RarityWeights = shared->RarityWeights;
        tier->AdRewardsOptionConfigs = shared->AdRewardsOptionConfigs;
    }
    return config;
}

// Returns the entry itself, not a copy, so changing it changes the configuration. The result is
// null if no tier has this type, and if several do, the first one wins.
Ref<CardItemPackTypeConfig> CardItemPackConfig::ConfigOf(CardItemPackType type) const {
    auto found = std::ranges::find(Types, type, [](auto& tier) { return tier->Type; });
    return found == Types.end() ? nullptr : *found;
}

RECORD(CardRarityScrap, CardRarity = 1, ScrapAmount = 2);
RECORD(CollectionsScrapConfig, ScrapRedeemRates = 1, ScrapAmountToRedeem = 2, MasterCoinAmountDuplicatedTile = 3);

// At these rates, 10 legendary cards or 20 epic ones yield the 100 scrap to redeem. It takes 34
// rare cards, because 33 yield only 99.
Ref<CollectionsScrapConfig> CollectionsScrapConfig::DefaultConfig() {
    return FromJson<CollectionsScrapConfig>(R"({"ScrapAmountToRedeem": 100, "MasterCoinAmountDuplicatedTile": 1, "ScrapRedeemRates": [
        {"CardRarity": "UNDEFINED", "ScrapAmount": 0}, {"CardRarity": "COMMON", "ScrapAmount": 1}, {"CardRarity": "RARE", "ScrapAmount": 3},
        {"CardRarity": "EPIC", "ScrapAmount": 5}, {"CardRarity": "LEGENDARY", "ScrapAmount": 10}]})");
}

}
